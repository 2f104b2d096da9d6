/*
 * Shows what became of test runs: RunPage one run in full, RecentRuns a list of links on the page
 * of a test. Both put the state of a run into words and colour through Result, and its icon
 * through Sign. Runs come in from the shown prop or from useRecentRuns, and nothing here changes
 * them. Reasons pass through tellIn, which gets the language of the page.
 */
import { Check, LoaderCircle, Minus, Wrench, X } from 'lucide-react';
import { useContext } from 'react';
import { Sentence } from '../../ui/trainer/steps/sentence.tsx';
import { tellIn } from '../../ui/trainer/steps/sentence-language.ts';
import { Link } from './link.tsx';
import { runPath, testPath } from './routes.ts';
import type { Session } from './session.ts';
import {
  isUnderWay,
  resultOf,
  type ShownRun,
  type StepRun,
  type TestRun,
  useRecentRuns,
} from './test-runs.ts';
import { type Language, LanguageContext, momentOf, type TextKey, useText } from './texts.ts';

interface RunPageProps {
  /**
   * May hold no run yet. Until isMissing is set the page stays blank, so that "missing" does not
   * flash up while the run is being loaded.
   */
  shown: ShownRun;
  workspaceId: string;
  language: Language;
}

/** One run of a test: each step, what became of it, and why. */
export function RunPage({ shown: { run, isMissing }, workspaceId, language }: RunPageProps) {
  const text = useText();
  if (!run) {
    return isMissing ? (
      <div className="welcome">
        <h1>{text('run.missing')}</h1>
      </div>
    ) : null;
  }
  // A run may come without steps or branch; it then shows no list and links to the test on master.
  // The summary of the failure appears only if no step has failed, because a failed step gives its
  // own reason below. Where the summary has a because, that is told in place of the error.
  const { test_id, test_name, started_time, source_control, failure_summary, step_runs = [] } = run;
  return (
    <>
      <div className="run-title">
        <h1>{test_name}</h1>
        <Result run={run} />
      </div>
      <p className="meta">{text('run.at', { time: momentOf(started_time, language) })}</p>
      <div className="bar">
        <Link className="button" to={testPath(workspaceId, test_id, source_control?.branch ?? 'master')}>
          {text('run.test')}
        </Link>
      </div>
      {failure_summary?.error && !step_runs.some(({ outcome }) => outcome === 'failed') && (
        <p className="notice bad" role="alert">
          {tellIn(language, failure_summary.because ?? failure_summary.error)}
        </p>
      )}
      {step_runs.length > 0 && (
        <ol className="steps">
          {step_runs.map((step, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: steps of loops come several times
            <StepOfRun key={at} step={step} />
          ))}
        </ol>
      )}
    </>
  );
}

/** In colour and words; while the run goes on, this is read out again when it is over. */
function Result({ run }: { run: TestRun }) {
  const text = useText();
  // Being under way comes first, whatever the outcome says. A run that is over without an outcome
  // counts as stopped.
  const name = isUnderWay(run) ? 'running' : (run.outcome ?? 'stopped');
  return (
    <span role="status" className={`result ${name}`}>
      <Sign of={name} />
      {text(...resultOf(run))}
    </span>
  );
}

/**
 * Serves runs and steps alike, so it needs a key for each state of either. A new outcome has to be
 * added here before Sign accepts it.
 */
const signs = {
  running: LoaderCircle,
  passed: Check,
  healed: Wrench,
  failed: X,
  stopped: Minus,
  unmet: Minus,
  skipped: Minus,
};

/**
 * With a label the icon is an image with a name, as beside a step, where no other text tells the
 * outcome. Without one it is hidden from screen readers, since the words next to it say the same.
 */
const Sign = ({ of: name, label }: { of: keyof typeof signs; label?: string }) => {
  const Icon = signs[name];
  const names = label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true };
  return <Icon className={name === 'running' ? 'sign spin' : 'sign'} size={14} {...names} />;
};

/**
 * Outcomes without an entry get no remark. A passed step can still show its because, which
 * StepOfRun adds without a remark around it.
 */
const remarks: Partial<Record<StepRun['outcome'], TextKey>> = {
  healed: 'run.step.healed',
  failed: 'run.step.failed',
  unmet: 'run.step.unmet',
};

/**
 * The plain number stands in where no shownNumber is given: 3 is then shown as "3".
 */
function StepOfRun({
  step: { number, shownNumber = `${number}`, description, sentence, outcome, reason, because },
}: {
  step: StepRun;
}) {
  const text = useText();
  // Taken from the context, while RunPage gets its language as a prop.
  const language = useContext(LanguageContext);
  const remark = remarks[outcome];
  return (
    <li className={outcome}>
      <span className="number">{shownNumber}</span>
      <Sign of={outcome} label={text(`run.step.${outcome}.sign`)} />
      <div>
        <Sentence sentence={sentence ?? description} description="" language={language} />
        {remark && <p>{text(remark, { reason: tellIn(language, because ?? reason) })}</p>}
        {outcome === 'passed' && because && <p>{tellIn(language, because)}</p>}
      </div>
    </li>
  );
}

interface RecentRunsProps {
  session: Session;
  workspaceId: string;
  testId: string;
  branch: string;
  /** When somebody has asked for a run. */
  askedAt: number;
  language: Language;
}

/** Leads from a test to what became of it. */
export function RecentRuns({ session, workspaceId, testId, branch, askedAt, language }: RecentRunsProps) {
  const text = useText();
  // A new askedAt tells the hook that a run was requested; isStarting then fills the time until
  // that run is in the list.
  const recent = useRecentRuns(session, testId, askedAt);
  // The hook is given no branch, so the runs are sorted out here. One without a branch belongs to
  // master, the same default as in the link of RunPage.
  const runs = recent.runs.filter(({ source_control }) => (source_control?.branch ?? 'master') === branch);
  // A run that is just starting must be shown even when the branch has no runs yet.
  if (!runs.length && !recent.isStarting) return null;
  return (
    <ul className="runs" aria-label={text('runs')}>
      {recent.isStarting && (
        <li className="run">
          <span role="status" className="result running">
            <Sign of="running" />
            {text('run.starting')}
          </span>
        </li>
      )}
      {runs.map(run => (
        <li key={run.id}>
          <Link className="run" to={runPath(workspaceId, run.id)}>
            <Result run={run} />
            <time>{momentOf(run.started_time, language)}</time>
          </Link>
        </li>
      ))}
    </ul>
  );
}
