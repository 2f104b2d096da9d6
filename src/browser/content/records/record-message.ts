import {
  type ElementFullSelectorCache,
  hasLooksOfItsOwn,
  type SelectorSearchResult,
  withSigns,
} from '../../../find/index.ts';
import {
  createBaseEventMessage,
  editorAround,
  membersOf,
  readWithout,
} from '../../../model/page/dom/index.ts';
import type { BaseEventMessage, PressPlace } from '../../../model/page/index.ts';
import { isLikeMap } from '../press-place.ts';
import { sendToMain } from '../send-to-main.ts';
import { describeElement, type ElementDescription, readAgain } from './element-description.ts';
import { called, type SpokenNames, toldName } from './given-names.ts';
import {
  addShadowParentsToEventMessage,
  getShadowParentsOf,
  type WithElementSelectors,
} from './shadow-parents.ts';
import { isBlock } from './spoken-blocks.ts';
import { labelBefore } from './spoken-owners.ts';

/** Something that happened in the page, as the main process makes steps of it. */
export interface RecordMessage extends BaseEventMessage, WithElementSelectors, Partial<ElementDescription> {
  /** In milliseconds since 1970, so that no two documents tell of the same one. */
  sourceEventTimeStamp?: number;
  place?: PressPlace | undefined;
  [field: string]: unknown;
}

export const timeStampOf = (event: Event): number => performance.timeOrigin + event.timeStamp;

/** What the recorder has found out about an element before. */
interface KnownOfElement {
  latestSearch?: SelectorSearchResult | undefined;
  /** Of one that is being dragged and looks different meanwhile. */
  classesAtRest?: string | undefined;
}

/** All that a step needs of the element, read now: the page may change it at once. */
export function createRecordEventMessage(
  element: Element,
  action: string,
  listener: string,
  xPath: string,
  sourceEventTimeStamp: number,
  selectorCache: ElementFullSelectorCache,
  { latestSearch, classesAtRest }: KnownOfElement = {},
): RecordMessage {
  // The selectors hold what the page shows now; reading it twice costs as much again.
  const base = createBaseEventMessage(element, action, listener, xPath, undefined, false);
  if (base.inputElementType === 'password') delete base.inputValue;
  const description = describeElement(element, selectorCache, latestSearch);
  const message = { ...base, sourceEventTimeStamp, ...description };
  if (isKnownWithoutText(element, classesAtRest)) leaveOutText(message, element);
  return addShadowParentsToEventMessage(element, message, getShadowParentsOf(element));
}

/** An element of a menu that opens under the pointer cannot be found without it. What opens it says nothing of it before. */
export function withOpeners(
  message: RecordMessage,
  element: Element,
  openers: readonly Element[],
  selectorCache: ElementFullSelectorCache,
): RecordMessage {
  const [target, ...ancestors] = [message.elementSelectors ?? []].flat();
  if (!target || !openers.length) return message;
  const shown_by = openers.map((opener, at) => {
    const opened = [...membersOf(opener).children].filter(part => part.contains(openers[at + 1] ?? element));
    const described = readWithout(opened, () => describeElement(opener, selectorCache));
    const { icon_id: icon, ...own } = [described.elementSelectors].flat()[0]!;
    // What it shows only under the pointer does not tell it.
    return icon && icon !== target.icon_id ? { ...own, icon_id: icon } : own;
  });
  // A menu with the same entries for each row belongs to one of them. What a field offers needs none.
  const opener = shown_by.findLast(each => each.spoken_row ?? each.spoken_owner);
  const { spoken_row, spoken_owner } = opener && opener.tag_name !== 'input' ? opener : {};
  const whose = spoken_row ? { spoken_row } : spoken_owner ? { spoken_owner } : {};
  const isTold = target.spoken_row ?? target.spoken_owner;
  const own = { ...target, ...(!isTold && whose), shown_by };
  return { ...message, elementSelectors: ancestors.length ? [own, ...ancestors] : own };
}

/**
 * Where the place says more than the element. A handle that comes with the pointer is no part of what is found again, but
 * people speak of the edge that they pull.
 */
export function withNamesAt(message: RecordMessage, names: SpokenNames | undefined): RecordMessage {
  const [target, ...ancestors] = [message.elementSelectors ?? []].flat();
  if (!target || !names) return message;
  const { spoken_owner: _, spoken_row, ...others } = target;
  // Of an edge, the row is that of the whole.
  const named = { ...others, ...(names.spoken_kind && spoken_row && { spoken_row }), ...names };
  return { ...message, elementSelectors: ancestors.length ? [named, ...ancestors] : named };
}

/**
 * What somebody has written in an editor does not tell which one it is, nor what lies on a map or a board at the time, or how
 * far a slider is; and a whole page is told by nothing in it.
 */
function isKnownWithoutText(element: Element, classesAtRest: string | undefined): boolean {
  const { isContentEditable, ownerDocument } = element as HTMLElement;
  if (element === ownerDocument.body) return true;
  if (isContentEditable) return editorAround(element as HTMLElement) === element && !isBlock(element);
  const isLikeSlider = membersOf(element).matches('[role=slider]');
  return isLikeSlider || (isLikeMap(element) && hasLooksOfItsOwn(element, classesAtRest));
}

export function leaveOutText(message: Partial<RecordMessage>, element: Element): void {
  delete message.text;
  const [target, ...ancestors] = [message.elementSelectors ?? []].flat();
  if (!target?.text) return;
  const { text: _, ...untold } = target;
  // Without it, it is told from other elements.
  const own = withSigns(untold, element);
  message.elementSelectors = ancestors.length ? [own, ...ancestors] : own;
}

/** Nor do people call it by them. */
export function leaveOutWords(message: Partial<RecordMessage>, element: Element): void {
  leaveOutText(message, element);
  const [target, ...ancestors] = [message.elementSelectors ?? []].flat();
  if (!target || target.spoken_kind) return;
  const { spoken_name: _, ...others } = target;
  const own = { ...others, ...called(toldName(element) ?? labelBefore(element)), spoken_kind: 'page' };
  message.elementSelectors = ancestors.length ? [own, ...ancestors] : own;
}

const pending = new Set<() => void>();

/** What was typed has to stand before what is done next. Gives how to take that back, which tells whether it was still due. */
export function beforeEachRecord(flush: () => void): () => boolean {
  pending.add(flush);
  return () => pending.delete(flush);
}

export function sendPending(): void {
  for (const flush of pending) flush();
}

export function sendRecordMessage(message: RecordMessage): void {
  sendPending();
  sendAtOnce(message);
}

/** Only for what is pending itself. */
export function sendAtOnce(message: RecordMessage): void {
  readAgain();
  sendToMain({ ...message, razarevoFrameInfo: window.__vornFrameInfo });
}
