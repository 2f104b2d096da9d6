import type { Frame } from '../../execution/contract.ts';
import { RollbarUtil } from '../../model/page/index.ts';
import { worldOf } from '../frames/content-script.ts';

interface PageEvent {
  frame: Frame;
  /** When it happened, in milliseconds since 1970. */
  at: number;
  /** Settles when the event can be handed on. */
  ready: Promise<unknown> | undefined;
  hand: () => void;
}

/** A page that is busy is not waited for any longer. */
const longestFlushMs = 300;

/** Events of all frames in the order in which they happened, whichever frame is the first to tell. */
export class RecordOrder {
  private readonly waiting: PageEvent[] = [];
  private isHanding = false;
  private lastFrame: Frame | undefined;

  constructor(private readonly isInApplicationContext: () => boolean) {}

  add(frame: Frame, at: number, ready: (Promise<unknown> | undefined)[], hand: () => void): void {
    const needed = [...ready, this.changeTo(frame)].filter(each => each !== undefined);
    let place = this.waiting.length;
    while (place > 0 && this.waiting[place - 1]!.frame !== frame && this.waiting[place - 1]!.at > at) place--;
    this.waiting.splice(place, 0, {
      frame,
      at,
      ready: needed.length ? Promise.all(needed) : undefined,
      hand,
    });
    if (!this.isHanding) void this.handOn();
  }

  private async handOn(): Promise<void> {
    this.isHanding = true;
    for (let first = this.waiting[0]; first; first = this.waiting[0]) {
      try {
        if (first.ready) await first.ready;
        // While it waited an earlier one may have come.
        if (this.waiting[0] !== first) continue;
        this.waiting.shift();
        first.hand();
      } catch (error) {
        if (this.waiting[0] === first) this.waiting.shift();
        RollbarUtil.error('An event of the test browser could not be recorded', error);
      }
    }
    this.isHanding = false;
  }

  /** A field keeps its text until somebody has gone on, and is the last to know when they go to another frame. */
  private changeTo(frame: Frame): Promise<unknown> | undefined {
    const { lastFrame } = this;
    this.lastFrame = frame;
    if (!lastFrame || lastFrame === frame || lastFrame.page().isClosed()) return undefined;
    const others = lastFrame
      .page()
      .frames()
      .filter(other => other !== frame);
    const told = others.map(async other => {
      const world = await worldOf(other, this.isInApplicationContext());
      await world.evaluate(() => window.__vorn?.sendPending());
    });
    const tooLate = new Promise(resolve => setTimeout(resolve, longestFlushMs));
    return Promise.race([Promise.allSettled(told), tooLate]);
  }
}
