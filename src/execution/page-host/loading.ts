import { saysLoading } from '../../find/recognition/words/conditions.ts';
import { isDisplayed } from '../../model/page/dom/index.ts';

/** What turns, pulses or shines as long as something is on its way. */
const signs =
  '[role=progressbar]:not([aria-valuenow]), [class*=spinner i], [class*=skeleton i], [class*=shimmer i], [class*=loading i], [class*=loader i]';

const isEndless = ({ playState, effect }: Animation): boolean =>
  playState === 'running' && effect?.getComputedTiming().endTime === Number.POSITIVE_INFINITY;

/** Some turn for ever, such as that of a long job in a list. */
const longestMs = 10_000;
const since = new WeakMap<Element, number>();

function isWaitedFor(sign: Element): boolean {
  const begunAt = since.get(sign) ?? performance.now();
  since.set(sign, begunAt);
  return performance.now() - begunAt < longestMs;
}

/** Whether the page tells people that it has not shown all yet. */
export function isLoading(): boolean {
  const isShown = (sign: Element) => isDisplayed(sign) && isWaitedFor(sign);
  if ([...document.querySelectorAll('[aria-busy=true]')].some(isShown)) return true;
  const turns = (sign: Element) => sign.getAnimations({ subtree: true }).some(isEndless);
  if ([...document.querySelectorAll(signs)].some(sign => turns(sign) && isShown(sign))) return true;
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const { data, parentElement } = texts.currentNode as Text;
    if (saysLoading(data) && parentElement && isShown(parentElement)) return true;
  }
  return false;
}
