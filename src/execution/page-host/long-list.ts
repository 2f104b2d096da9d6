import { createSearchByRow } from '../../find/index.ts';
import { normalizeWholeText } from '../../find/match/matching.ts';
import { getElementByXpath, nextFrame, parentElementOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';

/** So many neighbours of one kind are a list. */
const shortestList = 5;
/** Neighbouring views overlap, so that no entry is passed by. */
const shareOfView = 0.8;
/** How long the entries that are there may take to show. */
const drawingMs = 100;
/** How long the next entries may be on their way. */
const loadingMs = 700;

/**
 * Long lists hold only the entries around those that are shown. Scrolls the list that the recorded element stood in
 * until there is one with its text, or in its row where others say the same; a list without it is left as it was.
 * Gives whether it has come; nothing where there was no need to scroll.
 */
export async function scrollToRecorded(
  recorded: ElementSelector,
  timeoutMs: number,
): Promise<boolean | undefined> {
  const { xpath, tag_name, text, bounding_y } = recorded;
  if (!xpath || !tag_name) return undefined;
  const list = findList(recorded);
  if (!list) return undefined;
  const wanted = normalizeWholeText(text ?? '');
  const withText = (): Element | undefined =>
    [...list.querySelectorAll(tag_name)].find(each => normalizeWholeText(each.textContent ?? '') === wanted);
  const inRow = !wanted || withText() ? createSearchByRow(recorded) : undefined;
  const entry = () => (inRow ? inRow(list) : withText());
  if (entry()) return undefined;
  const { scrollTop: before } = list;
  const until = performance.now() + timeoutMs;
  const to = async (top: number) => {
    const { textContent } = list;
    list.scrollTo({ top, behavior: 'instant' });
    await nextFrame();
    await nextFrame();
    const drawnBy = performance.now() + drawingMs;
    while (list.textContent === textContent && performance.now() < drawnBy) await nextFrame();
  };
  await to(0);
  while (!entry()) {
    const { scrollTop, scrollHeight } = list;
    await to(scrollTop + list.clientHeight * shareOfView);
    const isAtEnd = list.scrollTop === scrollTop;
    if (performance.now() > until || (isAtEnd && !(await outgrows(list, scrollHeight)))) {
      await to(before);
      return false;
    }
  }
  // Its neighbours tell it from those like it: they are the same where it stands as it stood.
  const { top, bottom } = list.getBoundingClientRect();
  const then = Number(bounding_y);
  const place = then >= top && then < bottom ? then : (top + bottom) / 2;
  await to(list.scrollTop + entry()!.getBoundingClientRect().top - place);
  return true;
}

/** Where another entry is, wherever the page keeps its list by now. Tables may scroll some columns beside the others. */
function findList({ xpath = '', tag_name, class_name = '' }: ElementSelector): Element | undefined {
  const [name] = class_name.split(/\s+/).filter(Boolean);
  const alike = name ? [...document.querySelectorAll(`${tag_name}.${CSS.escape(name)}`)] : [];
  const onWay = listAround(findOnWay(xpath));
  if (onWay && onWay !== document.scrollingElement && alike.some(each => onWay.contains(each))) return onWay;
  const drawn = alike.find(each => each.getClientRects().length > 0);
  return drawn ? listAround(drawn) : onWay;
}

/** What is left of the way to the element. */
function findOnWay(xpath: string): Element | undefined {
  let path = xpath;
  let at: Element | null | undefined;
  while (path && !at) {
    path = path.slice(0, path.lastIndexOf('/'));
    at = path.startsWith('//') && path.length > 2 ? getElementByXpath(path) : undefined;
  }
  return at ?? undefined;
}

function listAround(start: Element | undefined): Element | undefined {
  let at: Element | null | undefined = start;
  let isList = false;
  let ownScroller: Element | undefined;
  for (; at; at = parentElementOf(at)) {
    isList ||= holdsList(at);
    if (!isList || at.scrollHeight <= at.clientHeight + 1) continue;
    if (at === document.scrollingElement) return ownScroller ?? at;
    const { overflowY } = getComputedStyle(at);
    if (/auto|scroll/.test(overflowY)) return ownScroller ?? at;
    // Some lists draw their own bar, and turn the wheel into a scroll themselves.
    if (overflowY === 'hidden') ownScroller ??= at;
  }
  return ownScroller;
}

const holdsList = ({ children }: Element): boolean =>
  children.length >= shortestList &&
  [...children].filter(({ localName }) => localName === children[1]!.localName).length >= shortestList;

async function outgrows(list: Element, scrollHeight: number): Promise<boolean> {
  for (const until = performance.now() + loadingMs; performance.now() < until; await nextFrame()) {
    if (list.scrollHeight > scrollHeight) return true;
  }
  return false;
}
