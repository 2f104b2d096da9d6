import { useEffect, useState } from 'react';
import { read } from './records.ts';
import type { Session } from './session.ts';
import type { TextKey } from './texts.ts';

export interface StepRun {
  number: number;
  /** As the trainer counts. */
  shownNumber?: string;
  description: string;
  outcome: 'passed' | 'healed' | 'failed' | 'unmet' | 'skipped';
  /** Why it failed, or what its element is now. */
  reason?: string;
}

export interface TestRun {
  id: string;
  test_id: string;
  test_name: string;
  status: string;
  outcome?: 'passed' | 'failed' | 'stopped';
  started_time: number;
  source_control?: { branch?: string };
  failure_summary?: { step_number?: number; step_id_in_test?: string; error?: string };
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
  return [`run.${run.outcome ?? 'stopped'}`];
}

export interface ShownRun {
  run?: TestRun;
  isMissing: boolean;
}

/** One run with its steps, read again as long as it goes on. */
export function useTestRun(session: Session, id: string | undefined): ShownRun {
  const [run, setRun] = useState<TestRun>();
  const [isMissing, setMissing] = useState(false);
  useEffect(() => {
    if (!id) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    setMissing(false);
    const path = `/journeyRuns/${encodeURIComponent(id)}`;
    async function load() {
      const found = await read<TestRun>(session, path);
      if (isOver) return;
      setRun(found);
      if (isUnderWay(found)) timer = setTimeout(tryToLoad, refreshMs);
    }
    const tryToLoad = () => load().catch(() => !isOver && setMissing(true));
    void tryToLoad();
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [session, id]);
  return { ...(run?.id === id && { run }), isMissing };
}

/** The last runs of a test, the newest first. `askedAt`: when somebody has asked for another one. */
export function useRecentRuns(session: Session, testId: string, askedAt: number): TestRun[] {
  const [runs, setRuns] = useState<{ testId: string; found: TestRun[] }>();
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    async function load() {
      const path = `/journeyRuns/journey/${encodeURIComponent(testId)}?limit=5`;
      const { test_script_executions: found } = await read<{ test_script_executions: TestRun[] }>(
        session,
        path,
      );
      if (isOver) return;
      setRuns({ testId, found });
      const isAwaited = Date.now() - askedAt < startMs && !found.some(run => run.started_time >= askedAt);
      if (isAwaited || found.some(isUnderWay)) timer = setTimeout(tryToLoad, refreshMs);
    }
    // A list of runs is a help; without it the test can still be read and run.
    const tryToLoad = () => load().catch(() => {});
    void tryToLoad();
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [session, testId, askedAt]);
  return runs?.testId === testId ? runs.found : [];
}
