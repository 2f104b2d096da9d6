import { createFilterOptions, type FilterOptionsState } from '@mui/material';
import { useEffect, useRef, useState } from 'react';
import { useController } from 'react-hook-form';
import { isPresence } from '../../../model/steps/index.ts';
import { ExtractType } from '../../../model/steps/script/index.ts';
import { AI_ASSERTION_STEPS } from '../../../trainer/store/account-features.ts';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { isCommonProperty, type PropertyOption } from '../forms/property-options.ts';
import { Readout } from '../forms/readout.tsx';
import { useMissingFeature } from '../forms/use-missing-features.ts';
import styles from './assertion.module.css';
import {
  defaultsFor,
  handleAssertionTypeChanged,
  handleAttrPropChanged,
  handleExtractionTypeChanged,
} from './assertion-changes.ts';
import {
  type AssertionInputs,
  type AssertionValues,
  type ComparatorOption,
  comparatorOf,
  comparatorsFor,
} from './assertion-values.ts';

export interface AssertionFieldsetProps {
  values: AssertionValues;
  inputs: AssertionInputs;
  /** Sets what follows from a choice. */
  change: (changes: Partial<AssertionValues>) => void;
}

/** What is read of the target, and how it is compared. */
export function ComparisonFields({
  values,
  inputs,
  change,
  isPageKnown,
}: AssertionFieldsetProps & { isPageKnown: boolean }) {
  const text = useText('trainer');
  const { selectionType } = inputs;
  if (selectionType === 'viewport') return null;
  const isPrompt = values.extractionType === ExtractType.EXTRACT_PROMPT;
  const comparators = comparatorsFor(selectionType).map(option => ({
    ...option,
    label: text(`assertion.type.${option.value}`),
  }));
  const now = isPageKnown ? values.elementAttrProp?.attrValue : undefined;
  return (
    <div className={fields.group}>
      <div className={fields.pair}>
        {selectionType !== 'variable' && <PropertyField {...{ values, inputs, change }} />}
        {!isPrompt && (
          <FormField
            _component="select"
            name="assertionType"
            label={text('assertion.comparison')}
            data={comparators}
            _handleChange={(_, next: ComparatorOption) =>
              change(handleAssertionTypeChanged(values, inputs, next, values.assertionType))
            }
          />
        )}
      </div>
      {now && (
        <Readout
          label={text(selectionType === 'email' ? 'assertion.now.email' : 'assertion.now')}
          value={now}
        />
      )}
    </div>
  );
}

interface PropertyChoice extends PropertyOption {
  group: 'property' | 'style' | 'ai';
  extractionType: string;
}

const isCommon = ({ value, group }: PropertyChoice): boolean =>
  group === 'property' && isCommonProperty(value);

/** A list of more than these begins with what people read most. */
const mostAtOnce = 20;
const MORE = 'more';
const filterAll = createFilterOptions<PropertyChoice>();

/** Properties, styles and the question to a model stand in one list: which of them it is, is no question of its own. */
function PropertyField({ values, inputs, change }: AssertionFieldsetProps) {
  const text = useText('trainer');
  const { field } = useController({ name: 'elementAttrProp' });
  const { selectionType, isMobile } = inputs;
  const isElement = selectionType === 'element' || selectionType === 'elements';
  const hasModel = useMissingFeature(AI_ASSERTION_STEPS.id) === undefined;
  const [showsAll, setShowsAll] = useState(false);
  const input = useRef<HTMLInputElement>(null);
  useEffect(() => {
    // The list opens again, whole.
    if (showsAll) input.current?.focus();
  }, [showsAll]);
  const { EXTRACT_ATTRIBUTE, EXTRACT_CSS_PROPERTIES, EXTRACT_PROMPT } = ExtractType;
  const itself: PropertyChoice = {
    value: '',
    text: text('assertion.property.itself'),
    group: 'property',
    extractionType: EXTRACT_ATTRIBUTE,
  };
  const prompt: PropertyChoice = {
    value: EXTRACT_PROMPT,
    text: text('assertion.property.ai'),
    group: 'ai',
    extractionType: EXTRACT_PROMPT,
  };
  const more: PropertyChoice = { ...itself, value: MORE, text: text('assertion.property.more') };
  const hasPresence = comparatorsFor(selectionType).some(({ value }) => isPresence(value));
  const choices: PropertyChoice[] = [
    ...(hasPresence ? [itself] : []),
    ...inputs.availableAttributesProperties.map(option => ({
      ...option,
      group: 'property' as const,
      extractionType: EXTRACT_ATTRIBUTE,
    })),
    ...(showsAll ? [] : [more]),
    ...(isElement && !isMobile
      ? inputs.availableCssProperties.map(option => ({
          ...option,
          group: 'style' as const,
          extractionType: EXTRACT_CSS_PROPERTIES,
        }))
      : []),
    ...(isElement && (hasModel || values.extractionType === EXTRACT_PROMPT) ? [prompt] : []),
  ];
  const isChosen = (choice: PropertyChoice) =>
    choice.extractionType === values.extractionType &&
    (choice === prompt || choice.value === values.elementAttrProp?.value);

  const isShownFirst = (choice: PropertyChoice) =>
    choice === itself || choice === more || choice === prompt || isChosen(choice) || isCommon(choice);
  const filter = (all: PropertyChoice[], state: FilterOptionsState<PropertyChoice>) => {
    const isShort = !showsAll && !state.inputValue && all.length > mostAtOnce;
    return isShort ? all.filter(isShownFirst) : filterAll(all, state).filter(choice => choice !== more);
  };

  const choose = (choice: PropertyChoice) => {
    if (choice === more) {
      setShowsAll(true);
      return;
    }
    const { group: _, extractionType, ...option } = choice;
    const comparator = comparatorOf(values);
    if (extractionType !== values.extractionType) {
      change(handleExtractionTypeChanged(values, inputs, extractionType));
    }
    if (choice === prompt) return;
    if (choice === itself) {
      change({ assertionType: comparatorsFor(selectionType).find(({ value }) => value === 'present')! });
    } else if (isPresence(comparator)) {
      change({ assertionType: defaultsFor(inputs, extractionType).assertionType });
    }
    field.onChange(option);
    if (choice !== itself) change(handleAttrPropChanged(option, values.elementAttrProp));
  };

  return (
    <AutocompleteSelect
      key={String(showsAll)}
      disableClearable
      filterOptions={filter}
      label={text('assertion.property')}
      options={choices}
      getOptionLabel={({ text: label }) => label}
      getOptionSelected={(option, value) =>
        option.value === value.value && option.extractionType === value.extractionType
      }
      groupBy={({ group }) => text(`assertion.property.group.${group}`)}
      initialValue={choices.find(isChosen) ?? null}
      ref={element => {
        field.ref(element);
        input.current = element;
      }}
      onBlur={field.onBlur}
      onChange={choice => choose(choice as PropertyChoice)}
      renderOption={({ key: _, ...row }, { text: label, attrValue, value, extractionType }) => (
        <li key={`${extractionType} ${value}`} {...row}>
          <span className={styles.property}>{label}</span>
          <span className={styles.propertyValue}>{attrValue}</span>
        </li>
      )}
    />
  );
}
