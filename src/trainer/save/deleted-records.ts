import { statusOf } from '../../api/client/failure-status.ts';
import { trainerPorts } from '../host/ports.ts';
import { type FlowUpdateRecord, NOT_FOUND_ERROR_CODE } from '../host/service-requests.ts';
import { getTrainingSessionState } from '../store/selectors.ts';
import type { RootState } from '../store/state.ts';

const isGone = (error: unknown): boolean => statusOf(error) === NOT_FOUND_ERROR_CODE;

/** False: the service has nothing left of it, and it has to be made anew. */
async function isThereAgain(read: Promise<unknown>, recover: () => Promise<unknown>): Promise<boolean> {
  try {
    await read;
  } catch (error) {
    if (!isGone(error)) throw error;
    try {
      await recover();
    } catch (refusal) {
      if (!isGone(refusal)) throw refusal;
      return false;
    }
  }
  return true;
}

/** Flows that others have deleted, and that the user wants to keep as they are here. */
export async function bringFlowsBack(updates: FlowUpdateRecord[]): Promise<FlowUpdateRecord[]> {
  const { flows } = await trainerPorts().service.api();
  return Promise.all(
    updates.map(async update => {
      const { id, version: _, ...content } = update.flow;
      if (!id || (await isThereAgain(flows.getFlow(id), () => flows.recoverFlow(id)))) return update;
      return { ...update, update_type: 'create' as const, flow: content };
    }),
  );
}

/** The same for the test itself. One that has to be made anew has no id in the state that comes back. */
export async function bringTestBack(state: RootState): Promise<RootState> {
  const session = getTrainingSessionState(state);
  const { id, invariant_id: _, version: __, ...content } = session.journey;
  const { tests } = await trainerPorts().service.api();
  if (!id || (await isThereAgain(tests.getTest(id), () => tests.recoverTest(id)))) return state;
  const trainingSession = { ...session, journey: content };
  return { ...state, training: { ...state.training, trainingSession } };
}
