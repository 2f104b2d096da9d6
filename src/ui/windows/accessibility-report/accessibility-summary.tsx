/*
 * Counts the results, puts the share of passed checks and three facts in the header, and passes
 * the lists on to the filter.
 */
import type { ReactNode } from 'react';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './accessibility-report.module.css';
import { AccessibilityResultFilter } from './accessibility-result-filter.tsx';
import { type CheckResults, calcRoundedPercentage } from './check-results.ts';

export function AccessibilitySummary({ checkEngineResults }: { checkEngineResults: CheckResults }) {
  const text = useText('accessibility');
  // Each list may be missing from a report and then counts as empty.
  const { url, passes = [], violations = [], incomplete = [], inapplicable = [] } = checkEngineResults;
  // Only checks with a clear outcome count here, so those left to a person do not lower the
  // percentage.
  const completed = passes.length + violations.length;
  const attempted = completed + incomplete.length + inapplicable.length;
  // 8 of 10 give 80, but 199 of 200 give 99, as 100 is kept for all. With none completed this is
  // 0, and the heading says so in other words.
  const percentPass = calcRoundedPercentage(passes.length, completed);
  return (
    <main className={styles.page}>
      <header className={styles.summary}>
        <h1>{completed ? text('results.passed.percent', { percentPass }) : text('results.none')}</h1>
        <Fact value={attempted} words={totalChecks => text('results.checks.attempted', { totalChecks })} />
        <Fact
          value={completed}
          words={totalChecksRun => text('results.checks.completed', { totalChecksRun })}
        />
        <Fact value={url} words={place => text('results.url', { url: place })} className={styles.url} />
      </header>
      <AccessibilityResultFilter {...{ passes, violations, incomplete, inapplicable }} />
    </main>
  );
}

interface FactProps {
  value: ReactNode;
  words: (value: string) => string;
  className?: string | undefined;
}

/**
 * Must not occur in a translation, as the sentence is cut wherever it stands.
 */
const placeOfValue = '\uFFFC';

/** A sentence whose value stands out. */
function Fact({ value, words, className }: FactProps) {
  // The sentence is made with a mark in place of the value and cut there, so each language can put
  // the value where it likes.
  const [before, after] = words(placeOfValue).split(placeOfValue);
  return (
    <p className={className}>
      {before}
      <b>{value}</b>
      {after}
    </p>
  );
}
