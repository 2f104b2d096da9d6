import { hasPageChanged } from './page-changes.ts';
import { parentOf } from './points.ts';

const everything = { subtree: true, childList: true, attributes: true, characterData: true };

/** Watches whether a page answers a drag at all: something in it changes, moves, grows or is scrolled. */
export class DragEffect {
  private hasChanged = false;
  private readonly observer = new MutationObserver(changes => this.note(changes));
  private readonly around: Element[] = [];
  private readonly before: string;

  constructor(dragged: Element) {
    for (let at: Node | null = dragged; at; at = parentOf(at)) {
      if (at instanceof Element) this.around.push(at);
      else this.observer.observe(at, everything);
    }
    this.before = this.looks();
  }

  /** Whether the dragged element is elsewhere, or looks different. */
  hasMoved(): boolean {
    return this.looks() !== this.before;
  }

  /** Whether there was an answer. */
  end(): boolean {
    this.note(this.observer.takeRecords());
    this.observer.disconnect();
    return this.hasChanged || this.hasMoved();
  }

  private note(changes: MutationRecord[]): void {
    this.hasChanged ||= hasPageChanged(changes);
  }

  private looks(): string {
    return this.around
      .map(element => {
        const { x, y, width, height } = element.getBoundingClientRect();
        return [x, y, width, height, element.scrollLeft, element.scrollTop].join();
      })
      .join(' ');
  }
}
