import { VORN_IGNORE_ELEMENT_CLASS } from '../../../model/page/dom/inserted-elements.ts';
import { WALKTHROUGH_TARGET_ATTRIBUTE } from '../../../trainer/store/apis/walkthrough-vocabulary.ts';
import { Bubble } from './bubble.ts';
import type { GuideLanguage, GuideStep } from './guide.ts';

/** One step on the screen: it waits for its anchor, leads to it, and knows when it has been done. */
export class ShownStep {
  private readonly host = document.createElement('div');
  private readonly bubble: Bubble;
  private readonly awaited: string[];
  /** The anchor may only be there after the page has changed, also in a window that nobody sees. */
  private readonly changes = new MutationObserver(() => this.follow());
  private anchor: HTMLElement | undefined;
  private frame = 0;

  constructor(
    private readonly step: GuideStep,
    count: { at: number; of: number },
    language: GuideLanguage,
    private readonly done: () => void,
  ) {
    this.awaited = [...(step.after ?? [])];
    this.host.className = VORN_IGNORE_ELEMENT_CLASS;
    this.bubble = new Bubble(this.host, step, count, () => this.finish());
    this.speak(language);
    this.changes.observe(document, { subtree: true, childList: true, attributes: true });
    this.follow();
  }

  speak(language: GuideLanguage): void {
    this.bubble.speak(language);
  }

  remove(): void {
    this.changes.disconnect();
    cancelAnimationFrame(this.frame);
    this.host.remove();
    const { anchor } = this;
    // Whoever hears of the same click after us has to see the mark.
    setTimeout(() => mark(anchor, false));
  }

  /** An overlay of ours may lie over the anchor, so the place counts, too. */
  handleClick({ target, clientX, clientY, detail, isTrusted }: MouseEvent): void {
    const { anchor } = this;
    if (this.step.advance !== 'click' || !anchor || !isTrusted || target === this.host) return;
    const { left, right, top, bottom } = anchor.getBoundingClientRect();
    const isOver = clientX >= left && clientX <= right && clientY >= top && clientY <= bottom;
    if (anchor.contains(target as Node) || (detail > 0 && isOver)) this.finish();
  }

  handleKey(event: KeyboardEvent): void {
    const { advance } = this.step;
    if (!event.isTrusted || event.isComposing) return;
    if (advance === 'click') {
      // A button makes a click of the key by itself. Everything else is picked with it.
      if (event.key === 'Enter' && this.step.place === 'page' && !this.hasFocus()) this.finish();
      return;
    }
    if (advance !== 'typed' || (event.key !== 'Enter' && (event.key !== 'Tab' || event.shiftKey))) return;
    // The key would also press the button that has the focus next, or go past the field that comes next.
    event.preventDefault();
    this.finish();
  }

  private readonly hasFocus = (): boolean => this.anchor === document.activeElement;

  private finish(): void {
    if (this.anchor && this.isDone()) this.done();
  }

  private isDone(): boolean {
    if (this.step.advance !== 'typed') return true;
    const field = this.anchor as HTMLInputElement;
    return field.value.length >= (this.step.least ?? 1) && field.checkValidity();
  }

  private follow(): void {
    while (this.awaited[0] && document.querySelector(this.awaited[0])) this.awaited.shift();
    const anchor = this.awaited.length ? null : document.querySelector<HTMLElement>(this.step.anchor);
    if (anchor !== this.anchor) this.leadTo(anchor ?? undefined);
  }

  private leadTo(anchor: HTMLElement | undefined): void {
    cancelAnimationFrame(this.frame);
    mark(this.anchor, false);
    this.anchor = anchor;
    if (!anchor) {
      this.host.remove();
      return;
    }
    document.body.append(this.host);
    anchor.scrollIntoView({ block: 'nearest' });
    // The keys that lead from control to control rest.
    if (this.step.advance === 'next') this.bubble.focus();
    else anchor.focus({ preventScroll: true });
    this.draw();
  }

  private readonly draw = (): void => {
    const { anchor } = this;
    if (!anchor) return;
    if (!anchor.hasAttribute(WALKTHROUGH_TARGET_ATTRIBUTE)) mark(anchor, true);
    this.bubble.place(anchor.getBoundingClientRect());
    this.bubble.allow(this.isDone());
    this.frame = requestAnimationFrame(this.draw);
  };
}

/** Only what is marked can be used in a page, and becomes a step. */
function mark(anchor: HTMLElement | undefined, isMarked: boolean): void {
  if (!anchor) return;
  for (const element of [anchor, ...anchor.querySelectorAll('*')]) {
    element.toggleAttribute(WALKTHROUGH_TARGET_ATTRIBUTE, isMarked);
  }
}
