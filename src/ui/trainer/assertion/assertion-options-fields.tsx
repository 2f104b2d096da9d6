import { OnFailure } from '../../../model/steps/script/index.ts';
import { FieldNote } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import type { SelectOption } from '../../kit/types.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { Help } from '../forms/form-section.tsx';
import { ValueSelect } from '../forms/value-select.tsx';

const onFailureOptions = [
  [OnFailure.ContinueWithWarning, 'trainer.assert.continue.and.warning'],
  [OnFailure.FailTestAtEnd, 'trainer.assert.fail.at.end'],
  [OnFailure.FailImmediately, 'trainer.assert.fail'],
] as const;

interface AssertionOptionsFieldsProps {
  showCropElement?: boolean;
  showFindByXPath?: boolean;
  showOnFailure?: boolean;
  handleOnFailurePropChanged?: (option: SelectOption) => void;
  footerWarning?: string;
}

/** What assertions have in common, whatever they check. */
export function AssertionOptionsFields({
  showCropElement = false,
  showFindByXPath = false,
  showOnFailure = false,
  handleOnFailurePropChanged,
  footerWarning,
}: AssertionOptionsFieldsProps) {
  const text = useText('trainer');
  return (
    <>
      {showCropElement && (
        <FormField _component="checkbox" name="elementScreenshot">
          {text('trainer.assert.crop')}
        </FormField>
      )}
      {showFindByXPath && (
        <FormField _component="checkbox" name="onlyFindByXPath">
          {text('assertion.xpath')} <Help>{text('assertion.xpath.help')}</Help>
        </FormField>
      )}
      {showOnFailure && (
        <ValueSelect
          name="onFailure"
          label={text('trainer.assert.when.step.fails')}
          options={onFailureOptions.map(([value, label]) => ({ value, label: text(label) }))}
          onChange={handleOnFailurePropChanged}
        />
      )}
      {footerWarning && <FieldNote kind="help">{footerWarning}</FieldNote>}
    </>
  );
}
