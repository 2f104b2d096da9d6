import type { ReactNode } from 'react';
import type { FieldValues, UseFormReturn } from 'react-hook-form';
import { messageOf, type Phrase, RollbarUtil } from '../../../model/page/index.ts';
import type { FlowItem } from '../../../model/steps/index.ts';
import { cancelSelection } from '../../../trainer/store/slices/selections.ts';
import { Form } from '../../kit/form.tsx';
import type { PairedSubmitButtonsProps } from '../../kit/types.ts';
import { useEscapeKey } from '../../kit/use-escape-key.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { letWindowClose } from '../panel/use-closing-window.ts';
import { useHasChanges } from './has-changes.ts';
import { useLeaveQuestion } from './leave-question.tsx';
import styles from './step-form.module.css';
import { HeadingOfItem, StepHeading } from './step-heading.tsx';
import { TrainerFormBody } from './trainer-form-body.tsx';
import { VariablesOfStep } from './variables-of-step.tsx';

interface StepFormProps<Values extends FieldValues>
  extends Pick<
    PairedSubmitButtonsProps,
    'disabled' | 'cancelText' | 'saveComponent' | 'saveTestId' | 'cancelTestId'
  > {
  form: UseFormReturn<Values, unknown, unknown>;
  /** What kind of step it is, or the question that the form asks. */
  title: string;
  /** What saving would record now. */
  toItem?: ((values: Values) => FlowItem) | undefined;
  /** The step in words, where the form makes no item. */
  sentence?: Phrase | undefined;
  /** Above the title of a form that is about no step. */
  picture?: ReactNode;
  handleCancel: () => void;
  /** Where it is rejected, the form stays open with everything that was typed. */
  onSubmit: (values: Values) => unknown;
  children: ReactNode;
}

/**
 * The frame of every form in place of the step list: what it asks scrolls, its buttons stay, Enter saves, Escape
 * ends the choice of an element or cancels, and changes are not thrown away unasked.
 *
 * The form of a step is a folder with four files:
 * - `x.route.ts` registers its screen by `registerForm`.
 * - `x-form.tsx` has `useForm` with the values of the step (`useFlowStepIndex`, `getStep`), a `StepForm` with the
 *   fields in it, and exports its `formScreen`. `toItem` says what saving would record now: its sentence stands on
 *   top, with `GAP` or `missingElement` for what nobody has said yet. `onSubmit` returns the promise of the save.
 * - `x.samples.ts` has lines of script that open in it, and what opens it for a new step. From these come its
 *   pictures in the gallery and its checks in `forms.page.test.tsx`.
 * - its texts are in `resources/texts`.
 *
 * Fields: `FormField`, `ValueSelect`, `PatternField` (a text that may refer to variables), `VariableField`,
 * `ElementField`; `Readout` for what the page says now, `Advanced` for what few people need.
 */
export function StepForm<Values extends FieldValues>({
  form,
  title,
  picture,
  toItem,
  sentence,
  disabled = false,
  saveComponent,
  saveTestId,
  handleCancel,
  onSubmit,
  children,
  ...cancelButton
}: StepFormProps<Values>) {
  const text = useText('trainer');
  const isOfStep = toItem !== undefined || sentence !== undefined;
  const hasChanges = useHasChanges(form);
  const { isSubmitting, isSubmitSuccessful } = form.formState;
  // What has been saved may stand for another moment.
  const wouldLose = () => isSubmitting || (isOfStep && !isSubmitSuccessful && hasChanges());
  const { leaveBy, question } = useLeaveQuestion({
    wouldLose,
    closeWindow: () => {
      if (wouldLose()) handleCancel();
      letWindowClose();
    },
  });
  const leave = () => {
    // A form that is being saved closes by itself, and nothing is lost.
    if (!isSubmitting) leaveBy(handleCancel);
  };
  const dispatch = useAppDispatch();
  const isPicking = useAppSelector(state => state.selections.displayingOverlay);
  useEscapeKey(() => {
    if (isPicking) dispatch(cancelSelection());
    else leave();
  });

  const submit = async (values: Values) => {
    try {
      await onSubmit(values);
    } catch (error) {
      RollbarUtil.error('A form could not be saved', error);
      form.setError('root.saving', { message: text('form.not.saved', { reason: messageOf(error) }) });
    }
  };

  return (
    <VariablesOfStep>
      <Form form={form} onSubmit={submit} className={styles.form ?? ''}>
        <TrainerFormBody
          {...cancelButton}
          onCancel={leave}
          submitError={text('form.errors')}
          saveButton={{
            label: saveComponent ?? text('common:button.ok'),
            disabled,
            ...(saveTestId && { saveTestId }),
          }}
          head={
            toItem ? (
              <HeadingOfItem {...{ title, toItem }} control={form.control} />
            ) : (
              isOfStep && <StepHeading {...{ title, sentence }} />
            )
          }
        >
          {picture}
          {!isOfStep && <h2>{title}</h2>}
          {children}
        </TrainerFormBody>
      </Form>
      {question}
    </VariablesOfStep>
  );
}
