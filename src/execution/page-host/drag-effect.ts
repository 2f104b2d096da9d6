import { hasSelectedSince, selectionEnds } from '../../model/page/dom/index.ts';
import { hasPageChanged } from './page-changes.ts';
import { isSameDrawing, pixelsOf } from './pixels.ts';
import { parentOf } from './points.ts';

const everything = { subtree: true, childList: true, attributes: true, characterData: true };
const wayOf = ({ type, attributeName }: MutationRecord): string => attributeName ?? type;

/** Watches whether a page answers a drag at all: something in it changes, moves, grows, is drawn, selected or scrolled. */
export class DragEffect {
  private hasChanged = false;
  private hasBegun = false;
  private isPressed = false;
  /** What changes while nobody does anything, as clocks do. */
  private readonly byItself = new WeakMap<Node, Set<string>>();
  private readonly observer = new MutationObserver(changes => this.note(changes));
  private readonly around: Element[] = [];
  private before = '';
  private selection = selectionEnds();
  private pixels: Uint32Array | undefined;

  constructor(readonly dragged: Element) {
    for (let at: Node | null = dragged; at; at = parentOf(at)) {
      if (at instanceof Element) this.around.push(at);
      else this.observer.observe(at, everything);
    }
    addEventListener('pointerdown', this.press, { capture: true, once: true });
  }

  private readonly press = (): void => {
    this.note(this.observer.takeRecords());
    this.isPressed = true;
  };

  begin(): void {
    this.note(this.observer.takeRecords());
    this.hasBegun = true;
    this.before = this.looks();
    this.selection = selectionEnds();
    this.pixels = pixelsOf(this.dragged);
  }

  /** Scenes in three dimensions, and pictures of other sites, look empty from here. */
  get isUnreadable(): boolean {
    return !this.pixels?.some(Boolean);
  }

  /** Whether the dragged element is elsewhere, or looks different. */
  hasMoved(): boolean {
    return this.looks() !== this.before;
  }

  hasAnswer(): boolean {
    this.note(this.observer.takeRecords());
    const { pixels } = this;
    return (
      this.hasChanged ||
      this.hasMoved() ||
      hasSelectedSince(this.selection) ||
      (pixels !== undefined && !isSameDrawing(pixels, pixelsOf(this.dragged)))
    );
  }

  end(): void {
    this.observer.disconnect();
    removeEventListener('pointerdown', this.press, { capture: true });
  }

  private note(changes: MutationRecord[]): void {
    if (this.hasBegun) {
      const isAnswer = (change: MutationRecord) => !this.byItself.get(change.target)?.has(wayOf(change));
      this.hasChanged ||= hasPageChanged(changes.filter(isAnswer));
      if (this.hasChanged) this.end();
      return;
    }
    if (this.isPressed) return;
    for (const change of changes) {
      const ways = this.byItself.get(change.target) ?? new Set();
      this.byItself.set(change.target, ways.add(wayOf(change)));
    }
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
