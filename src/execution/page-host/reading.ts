import {
  getChosenText,
  getInnerText,
  getSlotTextFromElement,
  isFileInput,
  isInput,
  readState,
  scrolledAround,
} from '../../model/page/dom/index.ts';
import { normalizeText } from '../../model/page/index.ts';
import type { ReadAnswer, ValueSource } from './contract.ts';

const whitespaceMatters = ['value', 'defaultValue'];

/** The value that an assertion or a variable takes from an element. */
export function read(element: Element, { kind, name }: ValueSource): ReadAnswer {
  if (kind === 'seen') return { value: String(isSeen(element)) };
  if (kind === 'css') {
    const value = getComputedStyle(element).getPropertyValue(name);
    return { value, ...(!CSS.supports(name, 'initial') && { isForeign: true }) };
  }
  if (kind === 'text' || name === 'innerText') return { value: normalizeText(getInnerText(element), false) };
  if (name === 'slotText') return answer(getSlotTextFromElement(element));
  if (name === 'chosenText') return answer(getChosenText(element));
  const isSecret = whitespaceMatters.includes(name) && isInput(element) && element.type === 'password';
  const value =
    readState(element, name) ?? readProperty(element, name) ?? element.getAttribute(name) ?? undefined;
  const isForeign = value === undefined && belongsToOthers(element, name.toLowerCase());
  return {
    ...answer(value, whitespaceMatters.includes(name)),
    ...(isForeign && { isForeign }),
    ...(isSecret && { isSecret }),
  };
}

/** What some kinds of elements always have. Other attributes come and go, whatever the element is. */
const propertiesOfKinds =
  'alt checked defaultvalue disabled href multiple name placeholder readonly required selected src type value';

function belongsToOthers(element: Element, name: string): boolean {
  if (!propertiesOfKinds.split(' ').includes(name)) return false;
  for (const own in element) if (own.toLowerCase() === name) return false;
  return true;
}

/** Unlike what the recorder notes, also by what is around the element: messages fade out or fold up with their box. */
const isSeen = (element: Element): boolean =>
  (element.checkVisibility?.({ opacityProperty: true, visibilityProperty: true }) ?? true) &&
  !isFoldedUp(element) &&
  !isOutOfSight(element);

/** Messages and drawers may slide out of the window, or shrink to nothing, and stay in the page. */
function isOutOfSight(element: Element): boolean {
  const { right, bottom, width, height } = element.getBoundingClientRect();
  if (!width && !height) return ((element as HTMLElement).offsetWidth ?? 0) > 0;
  const fixed = closestFixed(element);
  if (fixed) {
    const box = fixed.getBoundingClientRect();
    const isBeside = box.right <= 0 || box.left >= innerWidth || box.bottom <= 0 || box.top >= innerHeight;
    return isBeside && box.width > 0 && box.height > 0;
  }
  // Nobody can scroll there.
  const scrolled = scrolledAround(element);
  const isLeftToRight = getComputedStyle(document.documentElement).direction === 'ltr';
  return (isLeftToRight && right + scrolled.x <= 0) || bottom + scrolled.y <= 0;
}

function closestFixed(element: Element): Element | undefined {
  for (let part: Element | null = element; part; part = part.parentElement)
    if (getComputedStyle(part).position === 'fixed') return part;
  return undefined;
}

/** What is laid out by itself may stand outside of the box. */
function isFoldedUp(element: Element): boolean {
  const { position } = getComputedStyle(element);
  const box = element.parentElement;
  if (!box || box === document.body || /absolute|fixed/.test(position)) return false;
  const { display, overflow } = getComputedStyle(box);
  const { width, height } = box.getBoundingClientRect();
  const hasBox = !/^(?:inline|contents)$/.test(display);
  return (hasBox && !/visible/.test(overflow) && width * height === 0) || isFoldedUp(box);
}

const answer = (value: string | undefined, verbatim = false): ReadAnswer =>
  value === undefined ? {} : { value: verbatim ? value : normalizeText(value, false) };

function readProperty(element: Element, name: string): string | undefined {
  const value: unknown = Reflect.get(element, name);
  return ['string', 'number', 'boolean'].includes(typeof value) ? String(value) : undefined;
}

/** Pages hide their file inputs behind buttons and labels of their own. */
export function findFileInput(element: Element): Element | undefined {
  if (isFileInput(element)) return element;
  const { control } = element.closest('label') ?? {};
  if (control && isFileInput(control)) return control;
  return element.querySelector('input[type="file"]') ?? undefined;
}
