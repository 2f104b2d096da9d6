import { isRefusal } from '../../api/client/failure-status.ts';
import type { VornApiWrapper } from '../../api/client/index.ts';
import { type SaveUnderWay, takeBackSave } from '../../api/client/save-under-way.ts';
import { getCurrentApiClient } from '../http/service-client.ts';
import { currentPerson } from './authenticator.ts';
import { forgetUnsavedWork, keepUnsavedWork, readUnsavedWork, unsavedWorkIsKept } from './unsaved-work.ts';

const prefix = 'save-';
const underWay = new Set<string>();

/**
 * Writes all that a save consists of, or leaves nothing of it. Where that can't be done now, the next save or log-in does
 * it: what was there before is kept on the disk until then.
 */
export async function saveWhole<Result>(
  api: VornApiWrapper,
  save: SaveUnderWay,
  write: () => Promise<Result>,
): Promise<Result> {
  if (!save.flows.length) return write();
  const id = await keepSave(save);
  try {
    const result = await write();
    forgetUnsavedWork(id);
    return result;
  } catch (error) {
    // Refused, the test is as it was, whatever version others have made of it.
    await takeBack(api, id, isRefusal(error) ? { ...save, test: undefined } : save);
    throw error;
  } finally {
    leaveSave(id);
  }
}

/** Gives the name under which it is kept until `forgetUnsavedWork`. Nobody takes it back before `leaveSave`. */
export async function keepSave(save: SaveUnderWay): Promise<string> {
  const id = prefix + crypto.randomUUID();
  const person = currentPerson();
  underWay.add(id);
  keepUnsavedWork(id, () => ({ kind: 'save', person, name: '', content: save }));
  await unsavedWorkIsKept(id);
  return id;
}

export const leaveSave = (id: string): void => void underWay.delete(id);

/** What saves have left behind that ended with the application, or without the service. */
export async function takeBackSavesLeft(api = getCurrentApiClient().api): Promise<void> {
  for (const { id, content } of await readUnsavedWork(currentPerson(), prefix)) {
    if (!underWay.has(id)) await takeBack(api, id, content as SaveUnderWay);
  }
}

const takeBack = (api: VornApiWrapper, id: string, save: SaveUnderWay): Promise<void> =>
  takeBackSave(api, save).then(
    () => forgetUnsavedWork(id),
    error => console.warn('What there is of a save can’t be taken back yet', error),
  );
