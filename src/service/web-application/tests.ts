import { useCallback, useEffect, useState } from 'react';
import { type FlowRecord, isApiTest, read, type TestRecord, type TestSummary } from './records.ts';
import type { Session } from './session.ts';

interface Loaded<Found> {
  found?: Found;
  hasFailed: boolean;
}

/**
 * What a request gives, and nothing of another one's answer. Is read anew with each `reading`, and shows what it had
 * until then.
 */
function useAnswer<Found>(key: string, reading: number, ask: () => Promise<Found>): Loaded<Found> {
  const [answer, setAnswer] = useState<Loaded<Found> & { key: string }>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key says all that the request depends on
  useEffect(() => {
    let isWanted = true;
    ask().then(
      found => isWanted && setAnswer({ key, found, hasFailed: false }),
      () => isWanted && setAnswer(last => ({ ...(last?.key === key && last), key, hasFailed: true })),
    );
    return () => {
      isWanted = false;
    };
  }, [key, reading]);
  return answer?.key === key ? answer : { hasFailed: false };
}

interface Where {
  session: Session;
  workspaceId: string;
  branch: string;
}

/** The tests of a branch, the one that was saved last first. `reload`: somebody may have changed them. */
export function useTests({ session, workspaceId, branch }: Where) {
  const [reading, setReading] = useState(0);
  const reload = useCallback(() => setReading(last => last + 1), []);
  const path = `/test/overview?organization_id=${encodeURIComponent(workspaceId)}&branch=${encodeURIComponent(branch)}`;
  const { found, hasFailed } = useAnswer(path, reading, async () => {
    const { tests } = await read<{ tests: TestSummary[] }>(session, path);
    return tests.sort((a, b) => b.last_updated_time - a.last_updated_time);
  });
  return { tests: found, hasFailed, reading, reload };
}

interface WholeTest {
  test: TestRecord;
  flows: FlowRecord[];
}

/** One test with its flows. */
export function useWholeTest(session: Session, id: string, branch: string, reading: number) {
  const path = `/test/journey/${encodeURIComponent(id)}`;
  const query = `?branch=${encodeURIComponent(branch)}`;
  return useAnswer<WholeTest>(path + query, reading, async () => {
    const [test, { flows }] = await Promise.all([
      read<TestRecord>(session, path + query),
      read<{ flows: FlowRecord[] }>(session, `${path}/flows${query}`),
    ]);
    if (isApiTest(test)) return { test, flows };
    const { sentencesOf } = await import('./flow-sentences.ts');
    return { test, flows: flows.map(flow => ({ ...flow, sentences: sentencesOf(flow) })) };
  });
}
