import { isMissing } from '../../api/client/failure-status.ts';
import type { VornApiWrapper } from '../../api/client/index.ts';
import type { Flow, Test } from '../../api/models/index.ts';
import { rememberUntilAnswered, writeAfterLost } from './lost-answers.ts';
import { ApiTestSaveError, type PartialSave } from './save-error.ts';

type Entity = Pick<Flow, 'id' | 'invariant_id' | 'source_control_tags'>;

/** The service's records of one kind, on a branch. */
interface Records<Kind> {
  create(content: Kind): Promise<Kind>;
  /** Refused when the record has another version than the given one. */
  update(id: string, content: Kind, version: string | undefined): Promise<Kind>;
  read(id: string): Promise<Kind>;
  recover(id: string): Promise<unknown>;
}

export const flowsOn = ({ flows }: VornApiWrapper, branch: string): Records<Flow> => ({
  create: flow => flows.createFlow(flow, branch),
  update: (id, flow, version) => flows.updateFlow(id, flow, branch, version),
  read: id => flows.getFlow(id, branch),
  recover: id => flows.recoverFlow(id),
});

export const testsOn = ({ tests }: VornApiWrapper, branch: string): Records<Test> => ({
  create: test => tests.createTest(test, branch),
  update: (id, test, version) => tests.updateTest(id, test, branch, version),
  read: id => tests.getTest(id, branch),
  recover: id => tests.recoverTest(id),
});

/** Writes a flow or a test, new or known. `last` is what an earlier attempt has made of it. */
export function writeRecord<Kind extends Entity>(
  key: string,
  sent: Kind,
  last: Kind | undefined,
  records: Records<Kind>,
  branch: string,
  { unanswered, overwrites, restores }: PartialSave,
  former?: Kind,
): Promise<Kind> {
  const { id: _, invariant_id: __, ...content } = sent;
  const id = sent.invariant_id ?? last?.invariant_id;
  const create = () =>
    rememberUntilAnswered(key, content, unanswered, () => stored(records.create(content as Kind)));
  if (!id) return create();
  const isToWin = overwrites || restores;
  const send = (known: Kind) =>
    stored(records.update(id, sent, isToWin ? undefined : versionOn(branch, known)));
  const read = () => records.read(id);
  const update = () => writeAfterLost({ key, sent, known: last ?? sent, former, send, read }, unanswered);
  return restores ? restored(update, () => records.recover(id), create) : update();
}

/** What the service has stored has an id. A network's own log-in page, or a gateway, answers without one. */
async function stored<Kind extends Entity>(write: Promise<Kind>): Promise<Kind> {
  const answer = await write;
  if (answer?.id) return answer;
  throw new ApiTestSaveError('unanswered', '');
}

/** Writes again what somebody has deleted, or makes it anew where the service has nothing left of it. */
async function restored<Entity>(
  update: () => Promise<Entity>,
  recover: () => Promise<unknown>,
  create: () => Promise<Entity>,
): Promise<Entity> {
  try {
    return await update();
  } catch (failure) {
    if (!isMissing(failure)) throw failure;
  }
  const isBack = await recover().then(
    () => true,
    failure => {
      if (!isMissing(failure)) throw failure;
      return false;
    },
  );
  return isBack ? update() : create();
}

/** As it was read. A record that the branch does not have yet is nobody else's there. */
function versionOn(branch: string, { source_control_tags }: Entity): string | undefined {
  const version = source_control_tags?.[branch];
  return version === undefined ? undefined : `"${version}"`;
}
