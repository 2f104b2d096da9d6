/*
 * Sums up a response as status, time and size, with a dash for each fact that is missing. Without
 * a response all three are dashes and the list gets a look of its own.
 */
import type { ApiResponse } from '../../../../api-tests/document/types.ts';
import { classNames } from '../../../kit/attributes.ts';
import { formatFileSize } from '../../../shell/texts/file-size.ts';
import { i18n } from '../../../shell/texts/i18n.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { formatDuration } from '../../charts/duration.ts';
import styles from './results.module.css';

/** By the first digit of the code. */
const looks: Record<number, string | undefined> = {
  2: styles.good,
  3: styles.odd,
  4: styles.bad,
  5: styles.bad,
};

export function ApiStepSummary({ response }: { response: ApiResponse | undefined }) {
  const text = useText('apiTestEditor');
  const dash = text('api.step.summary.dash');
  const { code, status, responseTime, responseSize } = response ?? {};
  // Compared with undefined, so that a time of 0 is still formatted. A missing time gives false,
  // which falls through to the dash.
  const time = responseTime !== undefined && formatDuration(responseTime);
  // The class of the status comes from its hundreds: 404 / 100 rounds down to 4, which is bad. A
  // missing code counts as 0 and gets no class.
  return (
    <dl className={classNames(styles.facts, !response && styles.none)}>
      <div>
        <dt>{text('api.step.summary.status')}</dt>
        <dd className={looks[Math.floor((code ?? 0) / 100)]}>
          {[code, status].filter(Boolean).join(' ') || dash}
        </dd>
      </div>
      <div>
        <dt>{text('api.step.summary.time')}</dt>
        <dd>{time || dash}</dd>
      </div>
      <div>
        <dt>{text('api.step.summary.size')}</dt>
        <dd>{formatFileSize(responseSize, i18n.language) || dash}</dd>
      </div>
    </dl>
  );
}
