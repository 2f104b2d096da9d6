import { saysLoading } from '../../find/recognition/words/conditions.ts';
import { isDisplayed } from '../../model/page/dom/index.ts';

/** What turns, pulses or shines as long as something is on its way. */
const signs =
  '[role=progressbar]:not([aria-valuenow]), [class*=spinner i], [class*=skeleton i], [class*=shimmer i], [class*=loading i], [class*=loader i]';

const isEndless = ({ playState, effect }: Animation): boolean =>
  playState === 'running' && effect?.getComputedTiming().endTime === Number.POSITIVE_INFINITY;

/** Whether the page tells people that it has not shown all yet. */
export function isLoading(): boolean {
  const busy = document.querySelectorAll('[aria-busy=true]');
  if ([...busy].some(isDisplayed)) return true;
  const drawn = [...document.querySelectorAll(signs)].filter(isDisplayed);
  if (drawn.some(sign => sign.getAnimations({ subtree: true }).some(isEndless))) return true;
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const { data, parentElement } = texts.currentNode as Text;
    if (saysLoading(data) && parentElement && isDisplayed(parentElement)) return true;
  }
  return false;
}
