import { hasPageChanged } from './page-changes.ts';
import { nextFrame } from './readiness.ts';

/** A clock or a film never stops changing the page. */
const usuallyLongestMs = 200;
const stillFrames = 2;

/**
 * Waits until the page has answered the pointer: lists make room for a dragged entry, and look nowhere else meanwhile.
 * False: it had done so at once.
 */
export async function rest(longestMs = usuallyLongestMs): Promise<boolean> {
  let wasBusy = false;
  let hasChanged = true;
  const observer = new MutationObserver(changes => {
    hasChanged ||= hasPageChanged(changes);
  });
  observer.observe(document, { subtree: true, childList: true, attributes: true });
  const until = performance.now() + longestMs;
  for (let still = 0; still < stillFrames && performance.now() < until; ) {
    hasChanged = false;
    await nextFrame();
    const isBusy = hasChanged || isMoving();
    wasBusy ||= isBusy;
    still = isBusy ? 0 : still + 1;
  }
  observer.disconnect();
  return wasBusy;
}

const isMoving = (): boolean =>
  document.getAnimations().some(each => each instanceof CSSTransition && each.playState === 'running');
