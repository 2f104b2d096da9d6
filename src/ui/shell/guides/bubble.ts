/*
 * Draws one guide step into a shadow root: four shades around the anchor, a ring on it, and a
 * bubble with the texts. The constructor builds the parts without words or position; speak fills
 * in the words and place sets the geometry, and both can be called again when the language or the
 * anchor's box changes.
 */
import { bubbleStyle } from './bubble-style.ts';
import type { GuideLanguage, GuideStep } from './guide.ts';

const words = {
  en: { count: (at: number, of: number) => `${at} of ${of}`, next: 'Next', turn: 'Your turn' },
  ja: { count: (at: number, of: number) => `${at} / ${of}`, next: '次へ', turn: '操作してください' },
};

/** Between the anchor and its ring, and between ring and bubble. */
const ringGap = 5;
const bubbleGap = 12;
const edge = 12;
/** From the bubble's side to the middle of its tip. */
const tipAt = 30;

type Box = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom'>;

/** What is said of an anchor, beside it. The rest of the window steps back and takes no clicks. */
export class Bubble {
  private readonly parts: Record<'above' | 'below' | 'before' | 'behind' | 'ring' | 'bubble', HTMLElement>;
  private readonly title = make('h3');
  private readonly text = make('p');
  private readonly count = make('span');
  private readonly turn = make('span', 'turn');
  private readonly next = make('button');

  constructor(
    host: HTMLElement,
    private readonly step: GuideStep,
    private readonly progress: { at: number; of: number },
    onNext: () => void,
  ) {
    const shade = () => make('div', 'shade');
    this.parts = {
      above: shade(),
      below: shade(),
      before: shade(),
      behind: shade(),
      ring: make('div', 'ring'),
      bubble: make('section', 'bubble'),
    };
    const { bubble } = this.parts;
    bubble.setAttribute('role', 'dialog');
    bubble.setAttribute('aria-labelledby', 'title');
    this.title.id = 'title';
    this.next.type = 'button';
    this.next.addEventListener('click', onNext);
    // The field that is being filled in keeps the keyboard.
    this.next.addEventListener('mousedown', event => event.preventDefault());
    const footer = make('footer');
    footer.append(this.count, this.turn, this.next);
    bubble.append(this.title, this.text, footer);
    // An element takes only one shadow root, so each bubble needs a host of its own.
    const root = host.attachShadow({ mode: 'open' });
    root.adoptedStyleSheets = [bubbleStyle(step.place)];
    // The order of the keys is the order of painting: the ring lies over the shades, the bubble
    // over the ring.
    root.append(...Object.values(this.parts));
    // A step that is filled in starts with the hint instead of the button, until allow(true) is
    // called.
    this.allow(step.advance === 'next');
  }

  speak(language: GuideLanguage): void {
    const { step, progress } = this;
    const { count, next, turn } = words[language];
    this.parts.bubble.lang = language;
    this.title.textContent = step.title[language];
    this.text.textContent = step.text[language];
    this.count.textContent = count(progress.at + 1, progress.of);
    this.next.textContent = next;
    this.turn.textContent = turn;
  }

  /** A click goes on by itself; everything else asks whether the person is ready. */
  allow(isDone: boolean): void {
    const hasButton = isDone && this.step.advance !== 'click';
    this.next.hidden = !hasButton;
    this.turn.hidden = hasButton;
  }

  /**
   * Has no effect while the button is hidden, as a hidden element takes no focus.
   */
  focus(): void {
    this.next.focus({ preventScroll: true });
  }

  place(anchor: Box): void {
    const { above, below, before, behind, ring, bubble } = this.parts;
    const { innerWidth: width, innerHeight: height } = window;
    const left = Math.max(anchor.left - ringGap, 0);
    const top = Math.max(anchor.top - ringGap, 0);
    const right = Math.min(anchor.right + ringGap, width);
    const bottom = Math.min(anchor.bottom + ringGap, height);
    // The shades leave just the ring's box open to clicks, and the ring lets them through to the
    // anchor. Shades only catch clicks; the darkness is the ring's own wide shadow.
    put(above, 0, 0, width, top);
    put(below, 0, bottom, width, height);
    put(before, 0, top, left, bottom);
    put(behind, right, top, width, bottom);
    put(ring, left, top, right, bottom);

    const { offsetWidth, offsetHeight } = bubble;
    // Below is preferred, then above, else the bubble stands at the window's lower edge without a
    // tip. In a window 800 high with a bubble of 150, a ring ending at 605 needs 779 and gets the
    // bubble below, at 617; one ending at 705 would need 879, so the ring's top must be at least
    // 174 for a place above.
    const isUnder = bottom + bubbleGap + offsetHeight + edge <= height;
    const isOver = !isUnder && top - bubbleGap - offsetHeight >= edge;
    const x = Math.max(edge, Math.min(left, width - offsetWidth - edge));
    const y = isUnder
      ? bottom + bubbleGap
      : isOver
        ? top - bubbleGap - offsetHeight
        : height - offsetHeight - edge;
    bubble.className = `bubble ${isUnder ? 'under' : isOver ? 'over' : ''}`;
    bubble.style.transform = `translate(${Math.round(x)}px, ${Math.round(y)}px)`;
    // Measured from the bubble's side, which may have been pushed left. With a ring from 700 to
    // 740 in a window 800 wide, a bubble of 280 starts at 508, and the tip sits at 720 - 508 =
    // 212.
    const middle = Math.min(left + tipAt, (left + right) / 2) - x;
    bubble.style.setProperty('--tip', `${Math.max(edge, Math.min(middle, offsetWidth - edge))}px`);
  }
}

function make<Name extends keyof HTMLElementTagNameMap>(
  name: Name,
  className = '',
): HTMLElementTagNameMap[Name] {
  return Object.assign(document.createElement(name), { className });
}

function put({ style }: HTMLElement, left: number, top: number, right: number, bottom: number): void {
  style.left = `${left}px`;
  style.top = `${top}px`;
  // An anchor outside the window can turn a box inside out. CSS ignores a negative width, which
  // would leave the previous one standing.
  style.width = `${Math.max(right - left, 0)}px`;
  style.height = `${Math.max(bottom - top, 0)}px`;
}
