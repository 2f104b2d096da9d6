import {
  bringsUp,
  elementsAtPoint,
  isOnItsWay,
  isUnderLayer,
  nextFrame,
  watchComingUp,
} from '../../model/page/dom/index.ts';
import type { Point } from './contract.ts';
import { hasPageChanged } from './page-changes.ts';

/** A clock or a film never stops changing the page. */
const usuallyLongestMs = 200;
const stillFrames = 2;

/** Waits until the page has answered the pointer: lists make room for a dragged entry, and look nowhere else meanwhile. */
export async function rest(longestMs = usuallyLongestMs): Promise<void> {
  let hasChanged = true;
  const observer = new MutationObserver(changes => {
    hasChanged ||= hasPageChanged(changes);
  });
  observer.observe(document, { subtree: true, childList: true, attributes: true });
  const until = performance.now() + longestMs;
  const isLate = () => performance.now() > (isInPictures() ? until + longestPictureMs : until);
  for (let still = 0; still < stillFrames && !isLate(); ) {
    hasChanged = false;
    await nextFrame();
    still = hasChanged || isMoving() ? 0 : still + 1;
  }
  observer.disconnect();
}

/** As long as galleries take to open, and to bring the next picture. */
const longestPictureMs = 1_500;
/** Between the one that has gone and the one that is to come nothing moves. */
const betweenPicturesMs = 120;
/** For the frames in which nothing moves. */
const atOnceMs = 70;
let isRestless = false;

/** Whoever means the page itself means what fills it: galleries and carousels hear nothing while they move. */
export async function restOfPage(): Promise<void> {
  const until = performance.now() + longestPictureMs;
  while (!isRestless) {
    const since = performance.now();
    await rest(until - since);
    if (performance.now() - since < atOnceMs && !document.getAnimations().some(isOnItsWay)) return;
    isRestless = performance.now() >= until;
    await new Promise(resolve => setTimeout(resolve, betweenPicturesMs));
  }
}

export async function awaitLayer(longestMs: number): Promise<void> {
  const until = performance.now() + longestMs;
  while (!isUnderLayer(document.body) && performance.now() < until) await nextFrame();
  await restOfPage();
}

/** Clocks and films elsewhere in the page are no answer to the pointer. */
export async function makesRoom({ x, y }: Point): Promise<boolean> {
  const look = () => elementsAtPoint(x, y).map(each => [each, each.getBoundingClientRect()] as const);
  const before = look();
  await rest();
  const now = look();
  return (
    now.length !== before.length ||
    now.some(([element, box], at) => element !== before[at]![0] || !isSameBox(box, before[at]![1]))
  );
}

const isSameBox = (one: DOMRect, other: DOMRect): boolean =>
  one.x === other.x && one.y === other.y && one.width === other.width && one.height === other.height;

/** Of a page that changes from one picture to the next. */
const isOfPicture = ({ effect }: Animation): boolean =>
  effect instanceof KeyframeEffect && Boolean(effect.pseudoElement?.startsWith('::view-transition'));

/** The pictures stay a moment longer than they move, and the page hears nothing until they have gone. */
const isInPictures = (): boolean => document.getAnimations().some(isOfPicture);

const isMoving = (): boolean =>
  isInPictures() ||
  document.getAnimations().some(each => each.playState === 'running' && each instanceof CSSTransition);

export async function awaitElements(longestMs: number): Promise<void> {
  await new Promise<void>(resolve => {
    const observer = new MutationObserver(changes => {
      if (bringsUp(changes)) end();
    });
    const timer = setTimeout(end, longestMs);
    function end(): void {
      clearTimeout(timer);
      observer.disconnect();
      resolve();
    }
    watchComingUp(observer);
  });
  await nextFrame();
}
