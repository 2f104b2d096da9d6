import { useEffect, useState } from 'react';
import type { Phrase } from '../../model/page/index.ts';
import { read } from './records.ts';
import type { Session } from './session.ts';
import type { TextKey } from './texts.ts';

export interface StepRun {
  number: number;
  /** As the trainer counts. */
  shownNumber?: string;
  description: string;
  /** The same in parts, which older records don't have. */
  sentence?: Phrase;
  outcome: 'passed' | 'healed' | 'failed' | 'unmet' | 'skipped';
  /** Why it failed, what its element is now, or what there is to say all the same: in English, and in parts, which older records don't have. */
  reason?: string;
  because?: Phrase;
}

export interface TestRun {
  id: string;
  test_id: string;
  test_name: string;
  status: string;
  outcome?: 'passed' | 'failed' | 'stopped' | 'unmet';
  started_time: number;
  source_control?: { branch?: string };
  failure_summary?: { step_number?: number; step_id_in_test?: string; error?: string; because?: Phrase };
  step_runs?: StepRun[];
}

const refreshMs = 1_000;
/** A run that somebody has just asked for has no record until its test has been read. */
const startMs = 15_000;

export const isUnderWay = ({ status }: TestRun): boolean => status === 'running';

/** What became of the run, in a word or two. */
export function resultOf(run: TestRun): [key: TextKey, values?: Record<string, string | number>] {
  if (isUnderWay(run)) return ['run.running'];
  const { step_number, step_id_in_test: step = step_number } = run.failure_summary ?? {};
  if (run.outcome === 'failed' && step) return ['run.failed.in', { step }];
  const count = run.step_runs?.filter(({ outcome }) => outcome === 'failed').length;
  if (run.outcome === 'passed' && count) return ['run.passed.warnings', { count }];
  return [`run.${run.outcome ?? 'stopped'}`];
}

export interface ShownRun {
  run?: TestRun;
  isMissing: boolean;
}

/**
 * Reads at once, and every second as long as more is awaited; a try that fails leaves what was found before. Gives what
 * ends it.
 */
function follow<Found>(
  find: () => Promise<Found>,
  isMoreAwaited: (last: Found | undefined) => boolean,
  show: (last: Found | undefined) => void,
): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isOver = false;
  let last: Found | undefined;
  async function findAndShow() {
    const found = await find().catch(() => undefined);
    if (isOver) return;
    last = found ?? last;
    show(last);
    if (isMoreAwaited(last)) timer = setTimeout(findAndShow, refreshMs);
  }
  void findAndShow();
  return () => {
    isOver = true;
    clearTimeout(timer);
  };
}

/** One run with its steps, read again as long as it goes on. */
export function useTestRun(session: Session, id: string | undefined): ShownRun {
  const [run, setRun] = useState<TestRun>();
  const [isMissing, setMissing] = useState(false);
  useEffect(() => {
    if (!id) return;
    setMissing(false);
    return follow(
      () => read<TestRun>(session, `/journeyRuns/${encodeURIComponent(id)}`),
      last => last !== undefined && isUnderWay(last),
      last => (last ? setRun(last) : setMissing(true)),
    );
  }, [session, id]);
  return { ...(run?.id === id && { run }), isMissing };
}

/** The last runs of a test, the newest first. `askedAt`: when somebody has asked for another one. */
export function useRecentRuns(
  session: Session,
  testId: string,
  askedAt: number,
): { runs: TestRun[]; isStarting: boolean } {
  const [last, setLast] = useState<{ testId: string; found: TestRun[] }>();
  useEffect(() => {
    const path = `/journeyRuns/journey/${encodeURIComponent(testId)}?limit=5`;
    return follow(
      async () => (await read<{ test_script_executions: TestRun[] }>(session, path)).test_script_executions,
      (found = []) => found.some(isUnderWay) || isAwaited(askedAt, found),
      // A list of runs is a help; without it the test can still be read and run.
      found => found && setLast({ testId, found }),
    );
  }, [session, testId, askedAt]);
  const runs = last?.testId === testId ? last.found : [];
  return { runs, isStarting: isAwaited(askedAt, runs) };
}

const isAwaited = (askedAt: number, runs: readonly TestRun[]): boolean =>
  Date.now() - askedAt < startMs && !runs.some(run => run.started_time >= askedAt);
