import { getEventPath } from './adjust-target.ts';
import { isKeyReader } from './key-reader.ts';
import { roundUp } from './pointer-way.ts';

/** What follows more quickly every editor undoes together, and none waits for longer. */
const [shortestMs, longestMs] = [300, 1_500];

/** Knows how long somebody has done nothing before a press or a key, once there is an editor in the page. */
class DeedPauses {
  private hasEditor = false;
  private lastAt = Number.NEGATIVE_INFINITY;
  private pauseMs = 0;
  private listening = new AbortController();

  register(): void {
    this.listening = new AbortController();
    const options = { capture: true, signal: this.listening.signal };
    for (const type of ['pointerdown', 'keydown']) addEventListener(type, this.begin, options);
    addEventListener('pointerup', this.note, options);
  }

  unregister(): void {
    this.listening.abort();
  }

  /** The present one. */
  before(): { afterMs?: number } {
    const isKept = this.hasEditor && this.pauseMs >= shortestMs;
    return isKept ? { afterMs: roundUp(Math.min(this.pauseMs, longestMs), 100) } : {};
  }

  private readonly begin = (event: Event): void => {
    if (!event.isTrusted) return;
    this.pauseMs = event.timeStamp - this.lastAt;
    this.note(event);
    if (!this.hasEditor && event.type === 'keydown') this.hasEditor = isEditor(getEventPath(event)[0]);
  };

  private readonly note = ({ timeStamp, isTrusted }: Event): void => {
    if (isTrusted) this.lastAt = timeStamp;
  };
}

const isEditor = (target: EventTarget | undefined): boolean =>
  target instanceof HTMLElement &&
  (target.isContentEditable || (target.localName === 'textarea' && isKeyReader(target)));

export const deedPauses = new DeedPauses();
