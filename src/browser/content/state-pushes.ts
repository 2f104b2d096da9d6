/*
 * Passes the value of one pushed update to the store's matching setter, or to the walkthrough,
 * which parses its text itself.
 */
import { ReducerUpdateMessageType as Type } from '../../trainer/store/apis/reducer-updates.ts';
import type { ContentStore } from './content-store.ts';
import type { Walkthrough } from './walkthrough.ts';

/** Keeps the mirror in line with the main store. */
export function applyStatePush(
  { updateType, updateValue }: { updateType: Type; updateValue: unknown },
  store: ContentStore,
  walkthrough: Walkthrough,
): void {
  const updates: Record<Type, () => void> = {
    [Type.recordingState]: () => store.setRecordingState(updateValue as boolean),
    [Type.replayRunningState]: () => store.setReplayState(updateValue as boolean),
    [Type.captureHoversState]: () => store.setCaptureHoversState(updateValue as boolean),
    [Type.hoverXpathToIndex]: () => store.setHoverXpathToIndexState(updateValue as Record<string, number>),
    [Type.walkthroughState]: () => walkthrough.handleWalkthroughStateUpdate(updateValue as string),
  };
  // A type outside the table is dropped silently, and testing for own keys keeps a name such as
  // `toString` from calling an inherited function.
  if (Object.hasOwn(updates, updateType)) updates[updateType]();
}
