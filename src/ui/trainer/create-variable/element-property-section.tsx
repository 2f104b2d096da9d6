import { useEffect, useMemo } from 'react';
import { useController, useFormContext, useWatch } from 'react-hook-form';
import { ALL_ATTR_PROPS_OPTIONS } from '../../../model/page/index.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
import { FieldError } from '../../kit/form.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { ElementField } from '../forms/element-field.tsx';
import fields from '../forms/fields.module.css';
import {
  firstOption,
  type PropertyOption,
  tellingProperties,
  toPropertyOptions,
  usePropertyNames,
  withoutValues,
} from '../forms/property-options.ts';
import { CurrentValuePreview } from './current-value-preview.tsx';
import type { VariableValues } from './variable-values.ts';

/** Something that an element of the page says. */
export function ElementPropertySection({ picked }: { picked: SelectionTarget | undefined }) {
  const text = useText('trainer');
  const nameOf = usePropertyNames();
  const { control, setValue, getValues } = useFormContext<VariableValues>();
  const { field } = useController({ control, name: 'elementProperty' });
  const target = useWatch({ control, name: 'target' });
  const options = useMemo(
    () =>
      toPropertyOptions(
        picked?.availableAttrProps ?? withoutValues(Object.keys(ALL_ATTR_PROPS_OPTIONS)),
        nameOf,
      ),
    [picked, nameOf],
  );

  const choose = (option: PropertyOption | undefined) => {
    setValue('elementProperty', option, { shouldValidate: true });
    setValue('value', option?.attrValue ?? '');
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another element changes what was chosen
  useEffect(() => {
    if (!picked) return;
    setValue('target', picked, { shouldDirty: true, shouldValidate: true });
    const proposed = firstOption(options, tellingProperties(options)) ?? options[0];
    const before = getValues('elementProperty');
    const chosen = before?.isProposed ? undefined : options.find(({ value }) => value === before?.value);
    choose(chosen ?? (proposed && { ...proposed, isProposed: true }));
  }, [picked]);

  return (
    <>
      <p className={fields.help}>{text('trainer.variable.set.description')}</p>
      <ElementField
        name="target"
        findDescriptor={target?.findDescriptor}
        label={text('trainer.variable.set.select')}
        labelTestId="select-element-label"
      />
      {target && (
        <div className={fields.group}>
          <AutocompleteSelect<PropertyOption>
            id="element-property-select"
            disableClearable
            label={text('variable.property')}
            options={options}
            getOptionLabel={option => option.text}
            getOptionSelected={(option, chosen) => option.value === chosen.value}
            initialValue={options.find(({ value }) => value === field.value?.value) ?? field.value ?? null}
            ref={field.ref}
            onBlur={field.onBlur}
            onChange={option => {
              field.onChange(option);
              choose(option as PropertyOption);
            }}
          />
          <FieldError name="elementProperty" />
          <CurrentValuePreview />
        </div>
      )}
    </>
  );
}
