import { type ReactNode, useEffect, useRef } from 'react';
import { type FieldErrors, useFormContext } from 'react-hook-form';
import { classNames } from '../../kit/attributes.ts';
import { FieldNote } from '../../kit/form.tsx';
import { submitByEnter } from '../../kit/keyboard.ts';
import { PairedSubmitButtons } from '../../kit/paired-submit-buttons.tsx';
import type { PairedSubmitButtonsProps } from '../../kit/types.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './step-form.module.css';
import { useIsIncomplete } from './use-is-incomplete.ts';

interface SaveButton extends Pick<PairedSubmitButtonsProps, 'disabled' | 'saveTestId'> {
  label?: ReactNode;
}

interface TrainerFormBodyProps {
  children: ReactNode;
  /** Above what scrolls. */
  head?: ReactNode;
  onCancel?: (() => void) | undefined;
  cancelText?: ReactNode;
  cancelTestId?: string | undefined;
  saveButton?: SaveButton;
  /** Said after an attempt to save a form with errors. */
  submitError?: string | undefined;
  /** At the left of the buttons. */
  leftControls?: ReactNode;
  bodyClassName?: string | undefined;
  buttonsClassName?: string | undefined;
}

/** What a form asks, what is wrong with it as a whole, and its buttons. Stands inside a `Form`. */
export function TrainerFormBody({
  children,
  head,
  onCancel,
  cancelText,
  cancelTestId,
  saveButton: { label, disabled = false, ...saveButton } = {},
  submitError,
  leftControls,
  bodyClassName,
  buttonsClassName,
}: TrainerFormBodyProps) {
  const text = useText('common');
  const body = useFocusInside();
  const form = useFormContext();
  const { errors, isSubmitted, isSubmitting, submitCount } = form.formState;
  const isIncomplete = useIsIncomplete(form);
  const messages = isSubmitted ? messagesOfForm(errors) : [];
  const hasFailed = isSubmitted && Object.keys(errors).some(name => name !== 'root');
  // What is wrong may lie in a part of the form that is closed.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each attempt to save
  useEffect(() => {
    const closed = body.current?.querySelectorAll<HTMLDetailsElement>('details:has([role="alert"])') ?? [];
    for (const part of closed) part.open = true;
  }, [submitCount]);
  return (
    <>
      {head}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: Enter saves also where there is no field to press it in */}
      <div
        ref={body}
        tabIndex={-1}
        className={classNames(styles.body, bodyClassName)}
        onKeyDown={event => {
          if (event.key === 'Enter' && event.target === body.current)
            submitByEnter(body.current.closest('form'));
        }}
      >
        {children}
      </div>
      <div className={classNames(styles.buttons, buttonsClassName)}>
        {[...messages, ...(hasFailed && submitError ? [submitError] : [])].map(message => (
          <FieldNote key={message} kind="error">
            {message}
          </FieldNote>
        ))}
        <div className={styles.row}>
          {leftControls}
          <PairedSubmitButtons
            {...saveButton}
            saveComponent={label ?? text('button.save')}
            disabled={disabled || isSubmitting}
            incomplete={isIncomplete}
            handleCancel={onCancel}
            cancelText={cancelText}
            {...(cancelTestId && { cancelTestId })}
          />
        </div>
      </div>
    </>
  );
}

/** The button that led here is gone: without this the keyboard would begin at the top of the window. */
export function useFocusInside() {
  const place = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!place.current?.contains(document.activeElement)) place.current?.focus();
  }, []);
  return place;
}

/** Errors that belong to no single field. */
function messagesOfForm({ root = {} }: FieldErrors): string[] {
  const { message, ...others } = root as Record<string, unknown>;
  const all = [message, ...Object.values(others).map(error => (error as { message?: unknown })?.message)];
  return all.filter(each => typeof each === 'string');
}
