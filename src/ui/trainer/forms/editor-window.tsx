import { type ReactNode, useState } from 'react';
import { type FieldErrors, type FieldValues, FormProvider, type UseFormReturn } from 'react-hook-form';
import { messageOf, RollbarUtil } from '../../../model/page/index.ts';
import type { FlowItem } from '../../../model/steps/index.ts';
import { PrimaryButton, SecondaryButton } from '../../kit/buttons.tsx';
import { FieldNote } from '../../kit/form.tsx';
import { useEscapeKey } from '../../kit/use-escape-key.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './editor-window.module.css';
import { useLeaveQuestion } from './leave-question.tsx';
import { HeadingOfItem } from './step-heading.tsx';
import { useIsIncomplete } from './use-is-incomplete.ts';
import { VariablesOfStep } from './variables-of-step.tsx';

interface EditorWindowProps<Values extends FieldValues> {
  /** What kind of step it is. */
  title: string;
  /** What saving would record now. */
  toItem: (values: Values) => FlowItem;
  form: UseFormReturn<Values, unknown, Values>;
  /** Whether something would be lost that is not saved. */
  hasChanges: () => boolean;
  /** Something runs that has to end first. */
  isBusy?: boolean;
  /** What Enter does in a text: it tries the step out. Only the button saves. */
  onTry?: () => void;
  /** Where it is rejected, the window stays open with everything that was typed. */
  onSave: (values: Values) => unknown;
  /** The first wrong field may have to be brought into sight. */
  onInvalid?: (errors: FieldErrors<Values>) => void;
  onCancel: () => void;
  children: ReactNode;
}

/** The frame of a step's editor that has a window of its own: the step in words on top, its buttons at the bottom. */
export function EditorWindow<Values extends FieldValues>({
  form,
  hasChanges,
  isBusy = false,
  onTry,
  onSave,
  onInvalid,
  onCancel,
  children,
  ...heading
}: EditorWindowProps<Values>) {
  const text = useText('trainer');
  const [failure, setFailure] = useState<string>();
  const { isSubmitting } = form.formState;
  const isIncomplete = useIsIncomplete(form);
  const isWaiting = isBusy || isSubmitting;
  const { leaveBy, question } = useLeaveQuestion({
    wouldLose: () => isWaiting || hasChanges(),
    closeWindow: onCancel,
  });
  const leave = () => leaveBy(onCancel);
  useEscapeKey(leave);

  const save = async (values: Values) => {
    setFailure(undefined);
    try {
      await onSave(values);
    } catch (error) {
      RollbarUtil.error('A step could not be saved', error);
      setFailure(text('form.not.saved', { reason: messageOf(error) }));
    }
  };

  return (
    <VariablesOfStep>
      <FormProvider {...form}>
        <form
          noValidate
          className={styles.window}
          onSubmit={event => {
            event.preventDefault();
            if (!isWaiting) onTry?.();
          }}
        >
          <HeadingOfItem {...heading} control={form.control} />
          {children}
          <footer className={styles.buttons}>
            {failure && (
              <div className={styles.failure}>
                <FieldNote kind="error">{failure}</FieldNote>
              </div>
            )}
            <SecondaryButton label={text('common:button.cancel')} disabled={isWaiting} onClick={leave} />
            <PrimaryButton
              label={text('common:button.save')}
              disabled={isWaiting}
              {...(isIncomplete && { 'aria-disabled': true })}
              onClick={event => void form.handleSubmit(save, onInvalid)(event)}
            />
          </footer>
        </form>
      </FormProvider>
      {question}
    </VariablesOfStep>
  );
}
