import { FieldNote } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import type { SelectOption } from '../../kit/types.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useFailureOptions } from '../forms/failure-options.ts';
import { Help } from '../forms/form-section.tsx';
import { ValueSelect } from '../forms/value-select.tsx';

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
  const failureOptions = useFailureOptions();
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
          options={failureOptions.toReversed()}
          onChange={handleOnFailurePropChanged}
        />
      )}
      {footerWarning && <FieldNote kind="help">{footerWarning}</FieldNote>}
    </>
  );
}
