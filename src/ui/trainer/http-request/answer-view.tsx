/*
 * Shows the outcome of the last request from the form's "response" text. It is either a waiting
 * message, a hint that nothing was sent yet, the reason for a failure, or the answer itself with
 * body and headers. A click on a value in a JSON body goes to the parent through the pick
 * callback.
 */
import { useMemo } from 'react';
import { useWatch } from 'react-hook-form';
import type { HttpAnswer } from '../../../model/steps/index.ts';
import { parseResponse } from '../../../trainer/store/http-step-options.ts';
import { CodeView, type PickValue } from '../../kit/code-view/code-view.tsx';
import { toLines } from '../../kit/code-view/text-lines.ts';
import { FieldNote } from '../../kit/form.tsx';
import { Loading } from '../../kit/loading.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { asText, isAnswer } from './answer-text.ts';
import styles from './request-editor.module.css';

interface AnswerViewProps {
  isSending: boolean;
  /** Somebody points at a value, by its path. */
  onPick: PickValue;
}

/** What came back: first what people look for, its body. */
export function AnswerView({ isSending, onPick }: AnswerViewProps) {
  const text = useText('trainer');
  const response: string = useWatch({ name: 'response' });
  // Comes before the checks of the response, so that an earlier answer does not stand there while
  // a new one is on its way.
  if (isSending) return <Loading message={text('request.waiting')} />;
  if (!response) return <p className={styles.nothing}>{text('request.response.empty')}</p>;
  const parsed = parseResponse(response);
  if (isAnswer(response)) return <Answer answer={parsed as unknown as HttpAnswer} onPick={onPick} />;
  // Text without a numeric status is a failed result. The debug message is preferred as it is more
  // specific: "no such host" rather than "Request failed".
  const reason = parsed.debugMessage ?? parsed.message;
  return <FieldNote kind="error">{text('request.failed', { reason })}</FieldNote>;
}

function Answer({ answer, onPick }: { answer: HttpAnswer; onPick: PickValue }) {
  const text = useText('trainer');
  // Headers may be absent and then count as none; they are joined and counted below.
  const { status, headers = [], json, body, isCut } = answer;
  // Only undefined means that there is no JSON; a body of null, false or 0 is still shown as JSON.
  const isJson = json !== undefined;
  // JSON is written out again with an indent of two spaces, while any other body is shown as it
  // came. An empty result leads to the note that there is no body.
  const lines = useMemo(() => toLines(isJson ? asText(json) : (body ?? '')), [isJson, json, body]);
  const headerLines = useMemo(
    () => toLines(headers.map(({ name, value }) => `${name}: ${value}`).join('\n')),
    [headers],
  );
  return (
    <div className={styles.answer}>
      <p>{text('request.answered', { status })}</p>
      {lines.text ? (
        <>
          {isCut && <p className={styles.nothing}>{text('request.answer.cut')}</p>}
          {isJson && <p className={styles.nothing}>{text('request.pick')}</p>}
          <CodeView ariaLabel={text('request.body')} lines={lines} isJson={isJson} onPick={onPick} />
        </>
      ) : (
        <p className={styles.nothing}>{text('request.body.none')}</p>
      )}
      <details>
        <summary>{text('request.answer.headers', { count: headers.length })}</summary>
        <CodeView ariaLabel={text('request.headers')} lines={headerLines} />
      </details>
    </div>
  );
}
