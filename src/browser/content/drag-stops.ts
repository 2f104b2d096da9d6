import type { DraggedEntry } from './dragged-entry.ts';
import { PageChange } from './page-change.ts';
import type { RecordMessage } from './records/record-message.ts';

/** By then something has lit up, and lists have made room. */
const restingMs = 300;

interface Stop {
  message: RecordMessage;
  change: PageChange;
  element: Element;
  scrolled: string;
  around: Element | null;
  before: Element | null;
}

/** Whoever drags something may rest on a tab or a folder until that opens, and go on to what is in it. */
export class DragStops {
  private timer: ReturnType<typeof setTimeout> | undefined;
  private stop: Stop | undefined;
  private readonly opened: RecordMessage[] = [];

  constructor(private readonly entry: DraggedEntry) {}

  come(element: Element, message: RecordMessage): void {
    this.leave();
    const rest = () => {
      const [scrolled, { around, before }] = [this.entry.scrolledAround(element), this.entry.standing];
      this.stop = { message, change: new PageChange(), element, scrolled, around, before };
    };
    this.timer = setTimeout(rest, restingMs);
  }

  /** A list that scrolls, or takes the dragged entry in, has not been opened. */
  private leave(): void {
    clearTimeout(this.timer);
    const { stop } = this;
    this.stop = undefined;
    if (!stop?.change.end() || this.entry.scrolledAround(stop.element) !== stop.scrolled) return;
    const { around, before } = this.entry.standing;
    if (around === stop.around && before === stop.before) this.opened.push(stop.message);
  }

  /** What it has opened on its way, which is not what it lies on at the end. */
  end(): readonly RecordMessage[] {
    clearTimeout(this.timer);
    this.stop?.change.end();
    this.stop = undefined;
    return this.opened;
  }
}
