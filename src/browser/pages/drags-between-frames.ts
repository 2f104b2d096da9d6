import type { Frame, Page } from '../../execution/contract.ts';
import {
  endPressMessage,
  type ReleaseElsewhere,
  takeReleaseMessage,
} from '../../trainer/store/apis/content-actions.ts';
import { razarevoTrainingContext } from './current-context.ts';
import { warnWhileRecording } from './not-recorded.ts';

/** How long after the drop the frame where the drag began tells of it. */
const dragEndMs = 1_000;

/**
 * Of a drag that begins in one frame and ends in another, each frame tells its part: the drop is told first and has to
 * wait for the drag that has led to it.
 */
export class DragsBetweenFrames {
  private waiting: { at: number; record: () => void } | undefined;

  keepDrop(at: number, page: Page, record: () => void): void {
    const drop = { at, record };
    this.waiting = drop;
    // Nobody tells of a dragged link or picture, nor of what the page draws anew at the drop.
    setTimeout(() => {
      if (this.waiting === drop) warnWhileRecording('trainer:drag.not.recorded', page);
    }, dragEndMs).unref();
  }

  /** Of what the page moves by itself. Only the frame of the press knows whether it was a drag, and a new page of none. */
  async keepRelease(at: number, screen: ReleaseElsewhere['screen'], frame: Frame, record: () => void) {
    const release = { at, record };
    this.waiting = release;
    await tellOthers(frame, endPressMessage({ screen, at }));
    if (this.waiting === release) this.waiting = undefined;
  }

  /** Gives what records the drop of the drag that began then; nothing when no frame has told of one. */
  takeDropAfter(at: number): (() => void) | undefined {
    const drop = this.waiting;
    if (!drop || drop.at <= at) return undefined;
    this.waiting = undefined;
    return drop.record;
  }
}

/** Of a press whose frame has kept the pointer until it was elsewhere: another one may know what is there. */
export const findRelease = (at: number, screen: ReleaseElsewhere['screen'], frame: Frame): Promise<void> =>
  tellOthers(frame, takeReleaseMessage({ screen, at }));

async function tellOthers(frame: Frame, message: object): Promise<void> {
  const { frameContextTracker } = razarevoTrainingContext();
  const others = frame
    .page()
    .frames()
    .filter(other => other !== frame);
  await Promise.all(others.map(other => frameContextTracker.sendMessageToFrame(other, message)));
}
