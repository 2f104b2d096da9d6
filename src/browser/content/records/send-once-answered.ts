import type { DraggedThing } from '../../../model/page/dom/index.ts';
import type { DragOutcome } from '../../../model/page/index.ts';
import type { PageChange } from '../page-change.ts';
import { beforeEachRecord, type RecordMessage, sendAtOnce } from './record-message.ts';

/** Pages answer a release at once, or with the next frame. */
const longestAnswerMs = 20;
/** Whatever is put back takes its time to get there. */
const longestWayBackMs = 700;

/** Whatever changes from then on comes from something else. */
const endings = ['pointerdown', 'keydown', 'beforeunload'];

/**
 * A drag that the page does nothing with says so: a replay does not wonder at it then. Of others it says what has stayed
 * different. `change`: of the page since the first move, where nothing has told of one. `wayOf`: what of the pointer's way has
 * counted for that.
 */
export function sendOnceAnswered(
  message: RecordMessage,
  thing: DraggedThing,
  change?: PageChange,
  wayOf: () => object | undefined = () => undefined,
): void {
  let outcome: DragOutcome | undefined;
  let verdict: boolean | undefined;
  /** Judged once: a clock explains more changes the longer they are watched. */
  const isIdle = () => (verdict ??= change?.end() === false);
  const send = () => {
    if (!forget()) return;
    clearTimeout(timer);
    for (const type of endings) removeEventListener(type, send, { capture: true });
    sendAtOnce({
      ...message,
      ...(isIdle() ? { hasMoved: false } : { ...wayOf(), ...(outcome && { outcome }) }),
    });
  };
  const look = async () => {
    if (!isIdle()) outcome = await thing.outcome(longestWayBackMs);
    send();
  };
  const timer = setTimeout(look, longestAnswerMs);
  const forget = beforeEachRecord(send);
  for (const type of endings) addEventListener(type, send, { capture: true });
}
