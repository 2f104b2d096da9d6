import type { PageChange } from '../page-change.ts';
import { beforeEachRecord, type RecordMessage, sendAtOnce } from './record-message.ts';

/** Pages answer a release at once, or with the next frame. */
const longestAnswerMs = 20;

/** A drag that the page does nothing with says so: a replay does not wonder at it then. */
export function sendOnceAnswered(message: RecordMessage, change: PageChange): void {
  const send = () => {
    clearTimeout(timer);
    forget();
    removeEventListener('beforeunload', send);
    sendAtOnce(change.end() ? message : { ...message, hasMoved: false });
  };
  const timer = setTimeout(send, longestAnswerMs);
  const forget = beforeEachRecord(send);
  addEventListener('beforeunload', send);
}
