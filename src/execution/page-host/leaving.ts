import { nextFrame, shownIn } from '../../model/page/dom/index.ts';

const longestMs = 700;
const stillFrames = 2;

/** The height without what a style does to a pressed button, which grows and shrinks for its looks. */
const sizesOf = (elements: readonly Element[]): number[] =>
  elements.flatMap(element => {
    const { height, opacity } = getComputedStyle(element);
    return [Number.parseFloat(height), Number(opacity)];
  });

/** The element and all that it shows in, nearest first. */
function allAround(element: Element): Element[] {
  const around: Element[] = [];
  for (let at: Element | null = element; at; at = shownIn(at)) around.push(at);
  return around;
}

/** Many pages draw an entry smaller or paler by themselves until it has gone, and take that over only then. */
export class Leaving {
  private readonly around: readonly Element[];
  private readonly before: readonly number[];

  constructor(private readonly pressed: Element) {
    this.around = allAround(pressed);
    this.before = sizesOf(this.around);
  }

  /** `next`: what is to be pressed after it. False where nothing goes: nobody has waited then. */
  async end(next: Element): Promise<boolean> {
    const beyond = new Set(allAround(next));
    const around = this.around.slice(
      0,
      this.around.findIndex(each => beyond.has(each)),
    );
    let last = sizesOf(around);
    if (!this.pressed.isConnected || !last.some((size, at) => size < this.before[at]!)) return false;
    const until = performance.now() + longestMs;
    for (let still = 0; still < stillFrames && performance.now() < until; ) {
      await nextFrame();
      const sizes = sizesOf(around);
      still = this.pressed.isConnected && sizes.some((size, at) => size < last[at]!) ? 0 : still + 1;
      last = sizes;
    }
    return true;
  }
}
