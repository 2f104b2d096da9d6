import { type ReactNode, useRef } from 'react';
import { type FieldValues, FormProvider, get, type UseFormReturn, useFormContext } from 'react-hook-form';
import { useText } from '../shell/texts/use-text.ts';
import { classNames } from './attributes.ts';
import styles from './form.module.css';
import { Icon } from './icon.tsx';

interface FormProps<Values extends FieldValues> {
  /** What `useForm` gives. */
  form: UseFormReturn<Values, unknown, unknown>;
  onSubmit: (values: Values) => unknown;
  className?: string;
  children: ReactNode;
}

/** A form whose fields are `FormField`s. Enter in a field submits it, once until that is over. */
export function Form<Values extends FieldValues>({ form, onSubmit, className, children }: FormProps<Values>) {
  const isUnderWay = useRef(false);
  return (
    <FormProvider {...form}>
      <form
        noValidate
        className={className}
        onSubmit={event => {
          // A form inside a form, in a dialog for instance, is a matter of its own.
          event.stopPropagation();
          event.preventDefault();
          if (isUnderWay.current) return;
          isUnderWay.current = true;
          void form
            .handleSubmit(onSubmit as never)(event)
            .finally(() => {
              isUnderWay.current = false;
            });
        }}
      >
        {children}
      </form>
    </FormProvider>
  );
}

/** What a rule of a form's schema says: a key of "common", and the values that fill its text. */
export function invalid(reason: 'min', values: { min: string | number }): string;
export function invalid(reason: 'max', values: { max: string | number }): string;
export function invalid(
  reason: 'required' | 'integer' | `${string}.${string}`,
  values?: Record<string, string | number>,
): string;
export function invalid(reason: string, values: Record<string, string | number> = {}): string {
  const key = reason.includes('.') ? reason : `common:form.validation.${reason}`;
  const query = new URLSearchParams(Object.entries(values).map(([name, value]) => [name, String(value)]));
  return query.size ? `${key}?${query}` : key;
}

const isEmpty = (value: unknown): boolean => value === undefined || value === null || value === '';

/**
 * The message for the person who filled in the field, made from what `invalid` gave. Whoever only passes by an empty
 * field hears nothing of it before the form is to be saved.
 */
export function useErrorText(name: string, form?: UseFormReturn): string | undefined {
  const enclosing = useFormContext();
  const { formState, getValues }: UseFormReturn = form ?? enclosing;
  const { errors, dirtyFields, isSubmitted } = formState;
  const text = useText('common');
  const { message } = (get(errors, name) ?? {}) as { message?: unknown };
  if (typeof message !== 'string' || !message) return undefined;
  if (!isSubmitted && !get(dirtyFields, name) && isEmpty(getValues(name))) return undefined;
  const [, key, query] = /^([\w:.-]+)(?:\?(.*))?$/s.exec(message) ?? [];
  return key ? text(key, Object.fromEntries(new URLSearchParams(query))) : message;
}

const signs = { error: 'error', warning: 'warning', help: undefined } as const;

interface FieldNoteProps {
  kind: keyof typeof signs;
  id?: string | undefined;
  children: ReactNode;
}

/** What there is to say about a field, under it. */
export const FieldNote = ({ kind, id, children }: FieldNoteProps) => (
  <p id={id} role={kind === 'error' ? 'alert' : undefined} className={classNames(styles.note, styles[kind])}>
    {signs[kind] && <Icon name={signs[kind]} size="xs" ariaLabel="" />}
    <span>{children}</span>
  </p>
);

export function FieldError({ name, id }: { name: string; id?: string }) {
  const message = useErrorText(name);
  return message ? (
    <FieldNote kind="error" id={id}>
      {message}
    </FieldNote>
  ) : null;
}
