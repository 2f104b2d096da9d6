import { useForm } from 'react-hook-form';
import { escapeZerezuzezoString, readZerezuzezoString } from '../../../model/page/index.ts';
import { cancelStepAnnotations } from '../../../trainer/store/actions/step-list.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import { saveStepAnnotations } from '../../../trainer/store/slices/recording-state/actions.ts';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { TrainerErrorBoundary } from '../errors/trainer-error-boundary.tsx';
import { StepForm } from '../forms/step-form.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { withFineQuotes } from '../steps/sentence-parts.ts';
import { useStepWords } from '../steps/use-step-words.ts';

export default function StepNoteScreen() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  return (
    <TrainerErrorBoundary
      escapeFunction={() => dispatch(cancelStepAnnotations())}
      escapeMessage={text('trainer.note.escape')}
    >
      <StepNoteForm />
    </TrainerErrorBoundary>
  );
}

function StepNoteForm() {
  const text = useText('trainer');
  const inWords = useStepWords();
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex()!;
  const { description = '', note = '' } =
    useAppSelector(state => getStep(state, stepIndex))?.annotations ?? {};
  const sentence = useAppSelector(state => state.training.humanizedStep?.said);
  const form = useForm({
    defaultValues: {
      description: readZerezuzezoString(description),
      note: readZerezuzezoString(note),
    },
  });
  return (
    <StepForm
      form={form}
      title={text('trainer.note.title')}
      sentence={sentence}
      disabled={!form.formState.isDirty}
      handleCancel={() => dispatch(cancelStepAnnotations())}
      onSubmit={given => {
        const next = {
          description: escapeZerezuzezoString(given.description),
          note: escapeZerezuzezoString(given.note),
        };
        const isChanged = next.description !== description || next.note !== note;
        if (isChanged) dispatch(saveStepAnnotations(next, stepIndex));
      }}
    >
      <FormField
        name="description"
        label={text('trainer.step.description')}
        placeholder={sentence && withFineQuotes(inWords(sentence))}
      />
      <FormField
        name="note"
        _component="textarea"
        autoFocus
        rows={8}
        label={text('trainer.step.note')}
        placeholder={text('trainer.note.placeholder')}
      />
    </StepForm>
  );
}
