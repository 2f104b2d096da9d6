import { zodResolver } from '@hookform/resolvers/zod';
import { useForm, useWatch } from 'react-hook-form';
import { z } from 'zod';
import {
  FIELD__IS_AUTO_HEAL_AUTHORIZED,
  FIELD__WAIT_UNTIL_TIMEOUT_SECONDS,
  MAX_WAIT_UNTIL_TIMEOUT_SECONDS,
  MIN_WAIT_UNTIL_TIMEOUT_SECONDS,
} from '../../../trainer/store/find-configuration/options.ts';
import { ConversationalRow } from '../../kit/conversational-row.tsx';
import { Form, invalid } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { PairedSubmitButtons } from '../../kit/paired-submit-buttons.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './find.module.css';

const [min, max] = [MIN_WAIT_UNTIL_TIMEOUT_SECONDS, MAX_WAIT_UNTIL_TIMEOUT_SECONDS];

const schema = z.object({
  [FIELD__WAIT_UNTIL_TIMEOUT_SECONDS]: z.coerce
    .number(invalid('required'))
    .int(invalid('min', { min }))
    .min(min, invalid('min', { min }))
    .max(max, invalid('max', { max })),
  [FIELD__IS_AUTO_HEAL_AUTHORIZED]: z.enum(['true', 'false']),
});

export interface WaitAndAutoHealValues {
  [FIELD__WAIT_UNTIL_TIMEOUT_SECONDS]: number;
  [FIELD__IS_AUTO_HEAL_AUTHORIZED]: boolean;
}

interface WaitAndAutoHealFormProps {
  initialValues: WaitAndAutoHealValues;
  hideAutoHealOptions?: boolean;
  onSubmit: (values: WaitAndAutoHealValues) => void;
  onCancel: () => void;
}

/** How long the element is waited for, and what happens when none fits. */
export function WaitAndAutoHealForm({
  initialValues,
  hideAutoHealOptions = false,
  onSubmit,
  onCancel,
}: WaitAndAutoHealFormProps) {
  const text = useText('trainer');
  const form = useForm({
    mode: 'onChange',
    resolver: zodResolver(schema),
    defaultValues: {
      ...initialValues,
      [FIELD__IS_AUTO_HEAL_AUTHORIZED]: initialValues[FIELD__IS_AUTO_HEAL_AUTHORIZED] ? 'true' : 'false',
    } as z.input<typeof schema>,
  });
  const heals = useWatch({ control: form.control, name: FIELD__IS_AUTO_HEAL_AUTHORIZED }) === 'true';
  const { isValid, isSubmitting } = form.formState;
  const words = (...keys: string[]) => keys.map(key => ({ type: 'fixed', value: text(key) }) as const);
  const choice = (value: 'true' | 'false', key: string) => (
    <FormField _component="radio" name={FIELD__IS_AUTO_HEAL_AUTHORIZED} value={value}>
      <b>{text(key)}</b>
      <span className={styles.explanation}>{text(`${key}.description`)}</span>
    </FormField>
  );
  return (
    <Form
      form={form}
      className={`repeated-element-form flex-form ${styles.form}`}
      onSubmit={values =>
        onSubmit({
          [FIELD__WAIT_UNTIL_TIMEOUT_SECONDS]: Number(values[FIELD__WAIT_UNTIL_TIMEOUT_SECONDS]),
          [FIELD__IS_AUTO_HEAL_AUTHORIZED]: values[FIELD__IS_AUTO_HEAL_AUTHORIZED] === 'true',
        })
      }
    >
      <ConversationalRow
        parts={[
          ...words('find.wait.up.to'),
          {
            type: 'input',
            name: FIELD__WAIT_UNTIL_TIMEOUT_SECONDS,
            inputType: 'number',
            ariaLabel: text('find.wait.seconds'),
          },
          { type: 'fixed', value: <b>{text('find.wait.seconds')}</b> },
          ...words('find.wait.for', 'find.wait.element'),
        ]}
      />
      {!hideAutoHealOptions && (
        <>
          <ConversationalRow
            parts={[
              ...words('find.heal.if', 'find.heal.vorn'),
              { type: 'fixed', value: <b>{text(heals ? 'find.heal.will' : 'find.heal.will.not')}</b> },
            ]}
          />
          {choice('false', 'find.heal.off')}
          {choice('true', 'find.heal.on')}
        </>
      )}
      <PairedSubmitButtons
        cancelText={text('find.back')}
        disabled={!isValid || isSubmitting}
        handleCancel={onCancel}
      />
    </Form>
  );
}
