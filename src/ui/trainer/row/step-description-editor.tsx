import { type CSSProperties, type KeyboardEvent, useRef, useState } from 'react';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './row.module.css';

interface StepDescriptionEditorProps {
  currentStepDescription?: string | undefined;
  /** Of the text whose place it takes, in pixels. */
  summaryHeight: number;
  /** What the words are also for. */
  note?: string | undefined;
  handleSubmit: (values: { stepDescription: string }) => void;
  cancelForm: () => void;
}

/** The user's own words for a step, written in the place where they will stand. */
export function StepDescriptionEditor({
  currentStepDescription = '',
  summaryHeight,
  note,
  handleSubmit,
  cancelForm,
}: StepDescriptionEditorProps) {
  const text = useText('trainer');
  const [stepDescription, setStepDescription] = useState(currentStepDescription);
  const isOver = useRef(false);

  const end = (action: () => void) => {
    if (isOver.current) return;
    isOver.current = true;
    action();
  };
  const submit = () => end(() => handleSubmit({ stepDescription }));
  const handleKey = (event: KeyboardEvent) => {
    // The arrow keys of the step list are those of the text here.
    event.stopPropagation();
    if (event.nativeEvent.isComposing) return;
    if (event.key === 'Escape') end(cancelForm);
    if (event.key !== 'Enter') return;
    event.preventDefault();
    submit();
  };

  return (
    <form
      className="step-summary-table-form"
      onSubmit={event => {
        event.preventDefault();
        submit();
      }}
    >
      <textarea
        // biome-ignore lint/a11y/noAutofocus: the user has just asked to write here
        autoFocus
        aria-label={text('trainer.step.description')}
        className={`form-control step-summary-table-input ${styles.description}`}
        style={{ '--stepInputHeight': `${summaryHeight}px` } as CSSProperties}
        value={stepDescription}
        onFocus={event => event.target.select()}
        onChange={event => setStepDescription(event.target.value)}
        onKeyDown={handleKey}
        onBlur={submit}
      />
      {note && <p className={styles.note}>{note}</p>}
    </form>
  );
}
