/*
 * Frames the result of one step in an expandable card, with the iteration and address in the
 * title, a summary at its right and the tabs as content. Before anything has run there is no
 * execution, and the title is left with its heading alone.
 */
import { urlText } from '../../../../api-tests/document/url.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { ExpandableCard } from '../../frame/expandable-card.tsx';
import { type ApiStepResult, ApiStepResultTabs } from './api-step-result-tabs.tsx';
import { ApiStepSummary } from './api-step-summary.tsx';
import { useMasked } from './masking.tsx';
import styles from './results.module.css';

interface ApiResponseResultsCardProps extends ApiStepResult {
  /** The request has been sent, and nothing has come back yet. */
  isWaiting: boolean;
}

/**
 * Splits off the waiting flag and hands the rest on to the tabs untouched. Waiting replaces only
 * the content; title and summary still show whatever execution is passed in.
 */
export function ApiResponseResultsCard({ isWaiting, ...result }: ApiResponseResultsCardProps) {
  const text = useText('apiTestEditor');
  const masked = useMasked();
  const { apiStepExecutionResult: execution } = result;
  // The address is masked both as text and in the title attribute, since hovering would otherwise
  // reveal what the text hides.
  const url = urlText(execution?.request?.url);
  return (
    <ExpandableCard
      renderTitle={() => (
        <>
          <h2>{text('api.test.response.results')}</h2>
          {execution?.iteration && (
            <span className={styles.iteration}>{text('api.step.result.iteration', execution.iteration)}</span>
          )}
          {url && (
            // biome-ignore lint/a11y/useSemanticElements: a fieldset brings a look and a legend of its own
            <span role="group" aria-label="request-url" className={styles.url} title={masked(url)}>
              {masked(url)}
            </span>
          )}
        </>
      )}
      titleContentRight={<ApiStepSummary response={execution?.response} />}
      content={
        isWaiting ? (
          <p role="status" className={styles.waiting}>
            {text('api.step.result.waiting')}
          </p>
        ) : (
          <ApiStepResultTabs {...result} />
        )
      }
    />
  );
}
