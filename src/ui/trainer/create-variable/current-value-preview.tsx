import { useFormContext, useWatch } from 'react-hook-form';
import { textOf } from '../../../model/page/index.ts';
import { launchPreviewFrame } from '../../../trainer/store/actions/secondary-windows.ts';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { Readout } from '../forms/readout.tsx';
import type { VariableValues } from './variable-values.ts';

/** What the variable holds now. `shown` stands for a value that nobody may see. */
export function CurrentValuePreview({ shown }: { shown?: string | undefined }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const { control } = useFormContext<VariableValues>();
  const held = useWatch({ control, name: 'value' });
  const value = shown ?? textOf(held);
  return (
    <Readout
      label={text('trainer.variable.set.current')}
      value={value}
      onOpen={() => dispatch(launchPreviewFrame(value))}
    />
  );
}
