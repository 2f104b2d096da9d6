import { ReducerUpdateMessageType as Type } from '../../trainer/store/apis/reducer-updates.ts';
import type { ContentStore } from './content-store.ts';
import type { Walkthrough } from './walkthrough.ts';

/** Keeps the mirror in line with the main store. */
export function applyStatePush(
  { updateType, updateValue }: { updateType: Type; updateValue: any },
  store: ContentStore,
  walkthrough: Walkthrough,
): void {
  const updates: Record<Type, () => void> = {
    [Type.recordingState]: () => store.setRecordingState(updateValue),
    [Type.replayRunningState]: () => store.setReplayState(updateValue),
    [Type.captureHoversState]: () => store.setCaptureHoversState(updateValue),
    [Type.hoverXpathToIndex]: () => store.setHoverXpathToIndexState(updateValue),
    [Type.walkthroughState]: () => walkthrough.handleWalkthroughStateUpdate(updateValue),
  };
  if (Object.hasOwn(updates, updateType)) updates[updateType]();
}
