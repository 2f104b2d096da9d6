import { OnFailure } from '../../../model/steps/script/index.ts';
import type { SelectOption } from '../../kit/types.ts';
import { useText } from '../../shell/texts/use-text.ts';

const textKeys = {
  [OnFailure.FailImmediately]: 'trainer.assert.fail',
  [OnFailure.FailTestAtEnd]: 'trainer.assert.fail.at.end',
  [OnFailure.ContinueWithWarning]: 'trainer.assert.continue.and.warning',
};

/** What a failing step can do to the test, the gravest first. */
export function useFailureOptions(): SelectOption[] {
  const text = useText('trainer');
  return Object.entries(textKeys).map(([value, key]) => ({ value, label: text(key) }));
}
