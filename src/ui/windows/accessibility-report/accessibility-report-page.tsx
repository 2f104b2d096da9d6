/*
 * Finds the results of one check in the store, by the run and report ids of the address, and hands
 * them to the summary. Where nothing is stored under these ids, a message takes the place of the
 * report.
 */
import { useParams } from 'react-router';
import { useText } from '../../shell/texts/use-text.ts';
import { useAppSelector } from '../../shell/use-store.ts';
import styles from './accessibility-report.module.css';
import { AccessibilitySummary } from './accessibility-summary.tsx';
import type { CheckResults } from './check-results.ts';

interface StoredResults {
  checkEngineResults?: CheckResults;
  axeCoreResults?: CheckResults;
}

/** What one accessibility check of a run has found. */
export function AccessibilityReportPage() {
  const text = useText('accessibility');
  const { runId = '', reportId = '' } = useParams();
  const results = useAppSelector(({ output }) => {
    // An unknown run ends the lookup with undefined; a known one must have its artifacts.
    const stored = output.localRuns[runId]?.artifacts.accessibilityCheckResults[reportId] as
      | StoredResults
      | undefined;
    // The axe-core results count only where the others are missing.
    return stored?.checkEngineResults ?? stored?.axeCoreResults;
  });
  if (results) return <AccessibilitySummary checkEngineResults={results} />;
  return (
    <main className={styles.message}>
      <h1>{text('results.gone')}</h1>
      <p>{text('results.gone.text')}</p>
    </main>
  );
}

export default AccessibilityReportPage;
