import { normalizeWholeText } from '../../find/match/matching.ts';
import { getElementByXpath, parentElementOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { nextFrame } from './readiness.ts';

/** So many neighbours of one kind are a list. */
const shortestList = 5;
/** Neighbouring views overlap, so that no entry is passed by. */
const shareOfView = 0.8;
/** How long the next entries may be on their way. */
const loadingMs = 700;

/**
 * Long lists hold only the entries around those that are shown. Scrolls the list that the recorded element stood in
 * until there is one with its text; a list without it is left as it was.
 */
export async function scrollToRecorded(
  { xpath, tag_name, text }: ElementSelector,
  timeoutMs: number,
): Promise<boolean> {
  if (!xpath || !tag_name || !text) return false;
  const list = listAround(xpath);
  if (!list) return false;
  const wanted = normalizeWholeText(text);
  const isThere = () =>
    [...list.querySelectorAll(tag_name)].some(each => normalizeWholeText(each.textContent ?? '') === wanted);
  if (isThere()) return false;
  const { scrollTop: before } = list;
  const until = performance.now() + timeoutMs;
  const to = async (top: number) => {
    list.scrollTo({ top, behavior: 'instant' });
    await nextFrame();
    await nextFrame();
  };
  await to(0);
  while (!isThere()) {
    const { scrollTop } = list;
    await to(scrollTop + list.clientHeight * shareOfView);
    const isAtEnd = list.scrollTop === scrollTop;
    if (performance.now() > until || (isAtEnd && !(await grows(list)))) {
      await to(before);
      return false;
    }
  }
  return true;
}

/** From what is left of the way to the element outwards. */
function listAround(xpath: string): Element | undefined {
  let path = xpath;
  let at: Element | null | undefined;
  while (path && !at) {
    path = path.slice(0, path.lastIndexOf('/'));
    at = path.startsWith('//') && path.length > 2 ? getElementByXpath(path) : undefined;
  }
  let isList = false;
  for (; at; at = parentElementOf(at)) {
    isList ||= holdsList(at);
    if (isList && isScrollable(at)) return at;
  }
  return undefined;
}

const holdsList = ({ children }: Element): boolean =>
  children.length >= shortestList &&
  [...children].filter(({ localName }) => localName === children[1]!.localName).length >= shortestList;

function isScrollable(element: Element): boolean {
  if (element.scrollHeight <= element.clientHeight + 1) return false;
  return element === document.scrollingElement || /auto|scroll/.test(getComputedStyle(element).overflowY);
}

async function grows(list: Element): Promise<boolean> {
  const { scrollHeight } = list;
  for (const until = performance.now() + loadingMs; performance.now() < until; await nextFrame()) {
    if (list.scrollHeight > scrollHeight) return true;
  }
  return false;
}
