import { useRef } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { PropertyComparator, phraseOf, withPlainQuotes } from '../../../model/page/index.ts';
import type { RepeatedElementAttributeOption } from '../../../trainer/store/find-configuration/options.ts';
import { ConversationalRow } from '../../kit/conversational-row.tsx';
import { Form } from '../../kit/form.tsx';
import { Icon } from '../../kit/icon.tsx';
import { PairedSubmitButtons } from '../../kit/paired-submit-buttons.tsx';
import type { SelectOption } from '../../kit/types.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { VariableAutocompleteField } from '../../variables/variable-autocomplete-field.tsx';
import { useStepWords } from '../steps/use-step-words.ts';
import styles from './find.module.css';
import { withinSentence } from './option-texts.tsx';

interface AttributeOptionFormProps {
  initialValues: RepeatedElementAttributeOption;
  onSubmit: (option: RepeatedElementAttributeOption) => void;
  onCancel: () => void;
}

/** Makes a condition on an attribute more precise: which value, and whether all of it. */
export function AttributeOptionForm({ initialValues, onSubmit, onCancel }: AttributeOptionFormProps) {
  const text = useText('trainer');
  const inWords = useStepWords();
  const comparators: SelectOption[] = [PropertyComparator.EQUALS, PropertyComparator.CONTAINS].map(value => ({
    value,
    label: text(`find.comparator.${value}`),
  }));
  const given = withPlainQuotes(initialValues.value);
  const form = useForm({
    defaultValues: {
      comparator: comparators.find(({ value }) => value === initialValues.comparator),
      value: given,
    },
  });
  const value = useWatch({ control: form.control, name: 'value' });
  const before = useRef(given);
  const isComparatorChosen = useRef(false);
  const { selectorRole, selectorPropertyName: name } = initialValues;

  /** Whoever shortens a text means a part of it. */
  const handleTyping = (typed: string) => {
    form.setValue('value', typed, { shouldDirty: true });
    const isEquals = form.getValues('comparator')?.value === PropertyComparator.EQUALS;
    if (!isComparatorChosen.current && isEquals && typed && typed !== before.current) {
      form.setValue('comparator', comparators[1]);
    }
    before.current = typed;
  };
  return (
    <Form
      form={form}
      className={`repeated-element-form flex-form ${styles.form}`}
      onSubmit={({ value, comparator }) =>
        onSubmit({ ...initialValues, value, comparator: comparator?.value as PropertyComparator })
      }
    >
      <p>{text('find.attribute.description')}</p>
      <ConversationalRow
        parts={[
          {
            type: 'fixed',
            value: text(`find.attribute.${selectorRole}.name`, {
              property: withinSentence(inWords(phraseOf(name))),
            }),
          },
          {
            type: 'select',
            name: 'comparator',
            options: comparators,
            ariaLabel: text('find.comparator'),
            handleChange: () => {
              isComparatorChosen.current = true;
            },
          },
        ]}
      />
      <VariableAutocompleteField
        name="value"
        multiline
        rows={8}
        handleChangeEnabled
        ariaLabel={text('find.value')}
        placeholder={text('find.value')}
        onChange={handleTyping}
      />
      <p className={styles.help}>
        <Icon name="info" size="sm" ariaLabel="" /> {text('find.value.help', { open: '{{@' })}
      </p>
      <PairedSubmitButtons disabled={!value} handleCancel={onCancel} />
    </Form>
  );
}
