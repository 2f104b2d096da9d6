/*
 * Shows what a variable step keeps of the found elements: its name, and for a single element also
 * the property to read. The fields take the form from react-hook-form's context, so they have to
 * be rendered inside its provider.
 */
import { useController } from 'react-hook-form';
import { ALL_ATTR_PROPS_OPTIONS } from '../../../model/page/index.ts';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import {
  type PropertyOption,
  toPropertyOptions,
  usePropertyNames,
  withoutValues,
} from '../forms/property-options.ts';
import { countsElements } from './custom-find-values.ts';

/** What is kept of the found elements, and under which name. */
export function VariableOfFindFields({ findType }: { findType: string }) {
  const text = useText('trainer');
  const nameOf = usePropertyNames();
  // Called for a count too, although no property is shown then, because a hook must not depend on
  // a condition.
  const { field } = useController({ name: 'elementAttrProp' });
  const options = toPropertyOptions(withoutValues(Object.keys(ALL_ATTR_PROPS_OPTIONS)), nameOf);
  // With no property chosen, innerText is displayed; variableOf saves the same default, so the two
  // have to change together.
  return (
    <>
      {!countsElements(findType) && (
        <AutocompleteSelect<PropertyOption>
          disableClearable
          label={text('variable.property')}
          options={options}
          getOptionLabel={option => option.text}
          getOptionSelected={(option, chosen) => option.value === chosen.value}
          initialValue={options.find(({ value }) => value === (field.value?.value || 'innerText')) ?? null}
          ref={field.ref}
          onBlur={field.onBlur}
          onChange={field.onChange}
        />
      )}
      <FormField name="variableName" label={text('trainer.variable.set.name')} placeholder="invoiceNumber" />
    </>
  );
}
