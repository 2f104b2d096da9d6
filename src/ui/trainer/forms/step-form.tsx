import type { ReactNode } from 'react';
import type { FieldValues, UseFormReturn } from 'react-hook-form';
import { Form } from '../../kit/form.tsx';
import { PairedSubmitButtons } from '../../kit/paired-submit-buttons.tsx';
import type { PairedSubmitButtonsProps } from '../../kit/types.ts';
import styles from './step-form.module.css';

interface StepFormProps<Values extends FieldValues> extends PairedSubmitButtonsProps {
  form: UseFormReturn<Values, any, any>;
  title: string;
  /** Above the title. */
  picture?: ReactNode;
  onSubmit: (values: Values) => unknown;
  children: ReactNode;
}

/** A form in place of the step list: what it asks scrolls, its buttons stay. */
export const StepForm = <Values extends FieldValues>({
  form,
  title,
  picture,
  onSubmit,
  children,
  ...buttons
}: StepFormProps<Values>) => (
  <Form form={form} onSubmit={onSubmit} className={styles.form ?? ''}>
    <div className={styles.body}>
      {picture}
      <h2>{title}</h2>
      {children}
    </div>
    <div className={styles.buttons}>
      <PairedSubmitButtons {...buttons} />
    </div>
  </Form>
);
