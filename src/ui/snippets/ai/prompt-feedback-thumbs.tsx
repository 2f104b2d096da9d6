import { useState } from 'react';
import { IconButton } from '../../kit/buttons.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './ai.module.css';

export interface PromptResult {
  body: string;
  promptId: string;
}

interface PromptFeedbackThumbsProps {
  promptResult: PromptResult;
  handleThumbsUp: () => Promise<unknown>;
  handleThumbsDown: () => Promise<unknown>;
}

type Stage = 'none' | 'asking' | 'answered' | 'thanked';

/** Asks whether the AI was of help, once for each result. */
export function PromptFeedbackThumbs({
  promptResult,
  handleThumbsUp,
  handleThumbsDown,
}: PromptFeedbackThumbsProps) {
  const text = useText('genai');
  const key = `${promptResult.promptId} ${promptResult.body}`;
  const stageOf = (result: PromptResult): Stage => (result.body ? 'asking' : 'none');
  const [asked, setAsked] = useState(key);
  const [stage, setStage] = useState(() => stageOf(promptResult));
  if (asked !== key) {
    setAsked(key);
    setStage(stageOf(promptResult));
  }
  if (stage === 'none') return null;

  const rate = (send: () => Promise<unknown>) => () => {
    send().then(
      () => setStage('thanked'),
      () => setStage('answered'),
    );
  };
  return (
    <div className={styles.feedback} aria-live="polite">
      {text(stage === 'thanked' ? 'genai.feedback.thank.you' : 'genai.feedback.snippets.initial')}
      {stage === 'asking' && (
        <>
          <IconButton
            iconName="thumb_up_outlined"
            size="xs"
            ariaLabel={text('genai.feedback.positive.aria.label')}
            onClick={rate(handleThumbsUp)}
          />
          <IconButton
            iconName="thumb_down_outlined"
            size="xs"
            ariaLabel={text('genai.feedback.negative.aria.label')}
            onClick={rate(handleThumbsDown)}
          />
        </>
      )}
    </div>
  );
}
