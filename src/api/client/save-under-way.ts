import type { Flow } from '../models/index.ts';
import { isHeldBy, replacedBy } from '../models/own-write.ts';
import { isConflict, isMissing } from './failure-status.ts';
import type { VornApiWrapper } from './wrapper.ts';

type Records = Pick<VornApiWrapper, 'flows' | 'tests'>;

/** What a save is about to replace. The service takes one record after the other. */
export interface SaveUnderWay {
  branch: string;
  flows: { before: Flow; sent: object }[];
  /** The last record that is written, as it was before. A new one has none. */
  test?: { id: string; version: unknown } | undefined;
}

/**
 * Leaves nothing of a save that has broken off: a test with only some of its new flows may run steps twice, or not at
 * all. What somebody else has written since stays. False: the save was whole.
 */
export async function takeBackSave(
  { flows, tests }: Records,
  { branch, flows: replaced, test }: SaveUnderWay,
): Promise<boolean> {
  // With another version the save was whole, or others have gone on with what there is.
  if (test && (await ifThere(tests.getTest(test.id, branch)))?.version !== test.version) return false;
  const takeBack = async ({ before, sent }: SaveUnderWay['flows'][number]) => {
    const id = before.id ?? '';
    const found = await ifThere(flows.getFlow(id, branch));
    const former = replacedBy(before, sent);
    if (!found || !isHeldBy(found, sent) || isHeldBy(found, former)) return;
    await flows.updateFlow(id, former as Flow, branch, `"${found.version}"`).catch(failure => {
      if (!isConflict(failure)) throw failure;
    });
  };
  for (const outcome of await Promise.allSettled(replaced.map(takeBack)))
    if (outcome.status === 'rejected') throw outcome.reason;
  return true;
}

const ifThere = <Entity>(reading: Promise<Entity>): Promise<Entity | undefined> =>
  reading.catch(failure => {
    if (!isMissing(failure)) throw failure;
    return undefined;
  });

/** What the service has of the flows and the test that a save is about to write, in their order; nothing of new ones. */
export async function readReplaced(
  { flows, tests }: Records,
  flowIds: readonly (string | null | undefined)[],
  testId: string | null | undefined,
  branch: string,
): Promise<{ flows: (Flow | undefined)[]; test: SaveUnderWay['test'] }> {
  /** The branch may not have it yet, nor the one that all fall back on. */
  const readFlow = async (id: string) =>
    (await ifThere(flows.getFlow(id, branch))) ?? ifThere(flows.getFlow(id));
  const readTest = async (id: string) => ({
    id,
    version: (await ifThere(tests.getTest(id, branch)))?.version,
  });
  const [found, test] = await Promise.all([
    Promise.all(flowIds.map(id => (id ? readFlow(id) : undefined))),
    testId ? readTest(testId) : undefined,
  ]);
  return { flows: found, test };
}
