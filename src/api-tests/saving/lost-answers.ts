import { isConflict, isRefusal } from '../../api/client/failure-status.ts';
import { allPages, type VornApiWrapper } from '../../api/client/index.ts';
import type { Test } from '../../api/models/index.ts';
import { isHeldBy } from '../../api/models/own-write.ts';

/** What was written without an answer, by the keys of the document. The service may have carried it out. */
export type UnansweredWrites = Record<string, object>;

/** The test's own among them. */
export const TEST = 'test';

interface Write<Entity> {
  key: string;
  sent: Entity;
  /** Sends it; refused with 412 when the record is not that of `known` any more. */
  send: (known: Entity) => Promise<Entity>;
  known: Entity;
  /** What is known of the record: with another version that says the same, nobody else has changed it. */
  former?: object | undefined;
  read: () => Promise<Entity>;
}

/** A write whose answer was lost is no conflict with the next one, and nobody else's. */
export async function writeAfterLost<Entity extends object>(
  { key, sent, send, known, former, read }: Write<Entity>,
  unanswered: UnansweredWrites,
): Promise<Entity> {
  const before = unanswered[key];
  const write = (version: Entity) => rememberUntilAnswered(key, sent, unanswered, () => send(version));
  try {
    return await write(known);
  } catch (failure) {
    if (!isConflict(failure)) throw failure;
    const stored = await read().catch(() => undefined);
    if (stored && isHeldBy(stored, sent)) return stored;
    if (stored && [before, former].some(known => known && isHeldBy(stored, known))) return write(stored);
    throw failure;
  }
}

export async function rememberUntilAnswered<Entity>(
  key: string,
  sent: object,
  unanswered: UnansweredWrites,
  write: () => Promise<Entity>,
): Promise<Entity> {
  const { [key]: before } = unanswered;
  unanswered[key] = sent;
  const forget = () => {
    if (before) unanswered[key] = before;
    else delete unanswered[key];
  };
  try {
    const answer = await write();
    delete unanswered[key];
    return answer;
  } catch (failure) {
    // A refusal is an answer: the service has what it had before.
    if (isRefusal(failure)) forget();
    throw failure;
  }
}

/** A new test that the service has made without saying so. Its flows are its own, or its name tells. */
export async function findTestMadeBefore(
  { tests }: VornApiWrapper,
  unanswered: UnansweredWrites,
  branch: string,
): Promise<Test | undefined> {
  const sent = unanswered[TEST] as Test | undefined;
  if (!sent) return undefined;
  const all = await allPages(
    cursor =>
      tests.queryTests(
        sent.organization_id ?? '',
        undefined,
        undefined,
        undefined,
        branch,
        undefined,
        undefined,
        cursor,
      ),
    page => page.journeys,
  );
  return all.find(({ name, flows }) => name === sent.name && String(flows) === String(sent.flows));
}
