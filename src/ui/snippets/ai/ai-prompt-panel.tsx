import { type KeyboardEvent, type ReactNode, useState } from 'react';
import { statusOf } from '../../../api/client/failure-status.ts';
import { messageOf } from '../../../model/page/reporting.ts';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { useNotice } from '../../kit/notices.tsx';
import { useGetApiWrapper } from '../../shell/api-wrapper.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './ai.module.css';
import { AiPromptInput, type AiPromptInputProps } from './ai-prompt-input.tsx';
import { PromptFeedbackThumbs, type PromptResult } from './prompt-feedback-thumbs.tsx';

export interface AiPromptPanelProps
  extends Omit<
    AiPromptInputProps,
    'prompt' | 'setPrompt' | 'handleChange' | 'handleKeyDown' | 'isSubmitting'
  > {
  onPrompt: (sessionId: string, prompt: string) => Promise<PromptResult>;
  onAfterPrompt?: () => void;
  onKeyDown?: (event: KeyboardEvent<unknown>) => void;
  buttonLabel?: ReactNode;
  value?: string;
  workspaceId?: string | undefined;
}

/** The status with which a service says that it has nobody for this. */
const notServed = 501;

const ratings = {
  up: { rating: 1, rating_raw: 'thumbs_up' },
  down: { rating: 0, rating_raw: 'thumbs_down' },
};

/** A prompt for the AI, and a way to tell whether its answer was good. */
export function AiPromptPanel({
  onPrompt,
  onAfterPrompt,
  onKeyDown,
  buttonLabel,
  value = '',
  disabled = false,
  workspaceId,
  ...input
}: AiPromptPanelProps) {
  const text = useText('genai');
  const notify = useNotice();
  const getApi = useGetApiWrapper();
  const [sessionId] = useState(() => crypto.randomUUID());
  const [prompt, setPrompt] = useState(value);
  const [result, setResult] = useState<PromptResult>();
  const [isSubmitting, setSubmitting] = useState(false);

  const submit = async () => {
    setSubmitting(true);
    try {
      const next = await onPrompt(sessionId, prompt);
      setPrompt('');
      setResult(next);
      onAfterPrompt?.();
    } catch (error) {
      const reason = statusOf(error) === notServed ? text('genai.prompt.no.ai') : messageOf(error);
      notify(text('genai.prompt.code.generator.unable.to.generate', { reason }), { kind: 'error' });
    } finally {
      setSubmitting(false);
    }
  };

  const rate = (rating: (typeof ratings)['up']) => async () => {
    if (!result?.promptId) return;
    try {
      const { prompts } = await getApi();
      await prompts.submitPromptFeedback({
        prompt_id: result.promptId,
        session_id: sessionId,
        ...rating,
        workspace_id: workspaceId,
      } as never);
    } catch {
      setResult(undefined);
      notify(text('genai.feedback.error'), { kind: 'error' });
    }
  };

  return (
    <div className={styles.panel}>
      <div className={styles.row}>
        <AiPromptInput
          {...input}
          prompt={prompt}
          setPrompt={setPrompt}
          handleChange={setPrompt}
          handleKeyDown={event => {
            if (event.key === 'Enter') {
              event.preventDefault();
              if (!isSubmitting) void submit();
            }
            onKeyDown?.(event);
          }}
          isSubmitting={isSubmitting}
          disabled={disabled}
        />
        <SecondaryButton
          label={buttonLabel ?? text('genai.prompt.generate')}
          disabled={disabled || isSubmitting}
          onClick={() => void submit()}
        />
      </div>
      <p className={styles.disclaimer}>{text('genai.prompt.disclaimer')}</p>
      {result && (
        <PromptFeedbackThumbs
          promptResult={result}
          handleThumbsUp={rate(ratings.up)}
          handleThumbsDown={rate(ratings.down)}
        />
      )}
    </div>
  );
}
