import {
  getCaption,
  getInputLabelFromElement,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
} from '../../../model/page/dom/index.ts';
import { columnOf, hasWords, labelsOf, shortName, shownName, toldName, wordsIn } from './given-names.ts';

const fields = 'input:not([type=hidden]), select, textarea, [role=combobox], [role=spinbutton]';
const entries =
  'li, th, [role=columnheader], [role=listitem], [role=option], [role=tab], [role=treeitem], [role=button]';
const things = 'a, button, input, select, textarea, [aria-label], [title], [tabindex]';
const mostBoxes = 6;

/** The only one in a part of the page. */
export function onlyFieldIn(part: Element): Element | undefined {
  const found = [...membersOf(part).querySelectorAll(fields)].filter(each =>
    membersOf(each).checkVisibility(),
  );
  return found.length === 1 ? found[0] : undefined;
}

const boxes = '[type=checkbox], [type=radio]';
const labels = 'label, legend, [class*=form][class*=label], [class*=field][class*=label]';
const settable = `${fields}, [contenteditable]`;
const mostLevels = 10;
/** A label stands near. */
const mostBefore = 5;

/** The label that somebody reads before it, and before no other field: components often do not name what they draw. */
export function labelBefore(element: Element): string | undefined {
  let part: Element | null = element;
  for (let level = 0; part && level < mostLevels; level++, part = parentElementOf(part)) {
    let before = membersOf(part).previousElementSibling;
    let hasOther = false;
    for (let count = 0; before && count < mostBefore; count++) {
      const own = membersOf(before);
      const found = own.matches(labels) ? [before] : [...own.querySelectorAll(labels)];
      const label = found.findLast(each => hasWords(each.textContent));
      hasOther ||= isSet(before) || [...own.querySelectorAll(`${settable}, button`)].some(isSet);
      const control = label?.closest('label')?.control;
      if (label)
        return hasOther || (control && !membersOf(part).contains(control)) ? undefined : shownName(label);
      before = own.previousElementSibling;
    }
  }
  return undefined;
}

/** An icon that explains a label is no other thing to set. */
const isSet = (element: Element): boolean =>
  membersOf(element).matches(settable) || (element.localName === 'button' && hasWords(element.textContent));

const longestLine = 40;
const mostLinesOut = 5;

const hostOf = (element: Element): Element | undefined => {
  const root = maybeGetRootNode(element);
  return root instanceof ShadowRoot ? root.host : undefined;
};

/** The line that stands just before it, or before the component that draws it: a slider shows nothing else that could name it. */
export function lineBefore(element: Element): string | undefined {
  let part: Element | undefined | null = element;
  for (
    let level = 0;
    part && part !== document.body && level < mostLinesOut;
    level++, part = parentElementOf(part)
  ) {
    for (let host = hostOf(part); host; host = hostOf(part)) part = host;
    const before = membersOf(part).previousElementSibling;
    const text = before && wordsIn(before);
    // Its track, and how far it is.
    if (!before || !hasWords(text)) continue;
    const isLine =
      /\p{L}/u.test(text!) && text!.length <= longestLine && !membersOf(before).querySelector(settable);
    return isLine ? shownName(before) : undefined;
  }
  return undefined;
}

/** What the page has written into the component that draws a box, or into the label around that. */
export function wordsOfHost(element: Element): string | undefined {
  const host = hostOf(element);
  if (!host) return undefined;
  const label = membersOf(host).closest('label');
  return (
    [host, label].map(each => each && hasWords(wordsIn(each)) && shownName(each)).find(Boolean) ||
    wordsOfHost(host)
  );
}

/**
 * In a table its column says more than a label that each row has. Lists may be labelled by what is chosen, and what is written
 * beside them may be what was chosen elsewhere.
 */
export function nameOfField(field: Element): string | undefined {
  const told = [
    columnOf(field),
    getInputLabelFromElement(field),
    ...labelsOf(field),
    labelBefore(field),
    membersOf(field).getAttribute('aria-label'),
    membersOf(field).getAttribute('placeholder'),
    membersOf(field).matches(boxes) ? getCaption(field) : undefined,
  ];
  const shown = shortName(wordsIn(field));
  return told.map(shortName).find(name => name && name !== shown);
}

/** Nobody comes to the arrows and crosses of a field by key: what has the focus has a purpose of its own. */
export function fieldAround(element: Element, isPartOfField = false): Element | undefined {
  if (!isPartOfField && membersOf(element as HTMLElement).tabIndex >= 0) return undefined;
  let part = parentElementOf(element);
  while (part && !membersOf(part).querySelector(fields))
    part = hasWords(wordsIn(part)) ? null : parentElementOf(part);
  return part && !hasWords(wordsIn(part)) ? onlyFieldIn(part) : undefined;
}

/** The field whose list an entry is in. */
export function openerOf(entry: Element): Element | undefined {
  const list = membersOf(entry).closest('[role=option]') && membersOf(entry).closest('[role=listbox]');
  if (!list?.id) return undefined;
  const id = CSS.escape(list.id);
  const root = membersOf(maybeGetRootNode(list) as ParentNode);
  return root.querySelector(`[aria-controls~="${id}"], [aria-owns~="${id}"]`) ?? undefined;
}

/** A page or a drawing, in which there is more than somebody means. */
const isWhole = (part: Element): boolean =>
  part === document.documentElement ||
  (part instanceof SVGElement && (part.localName === 'svg' || part.querySelectorAll('text').length > 1));

/** What the entry says in which it is, or the smallest box with words, if there is nothing else in that. */
export function wordsBeside(element: Element, isOneOfSeveral: boolean): string | undefined {
  const around = parentElementOf(element);
  const entry = around && membersOf(around).closest(entries);
  if (!isOneOfSeveral && !entry) return undefined;
  const isApart = (other: Element) =>
    !membersOf(element).contains(other) && !membersOf(other).contains(element);
  let part = around;
  for (let level = 0; part && !isWhole(part) && level < mostBoxes; level++, part = parentElementOf(part)) {
    const own = membersOf(part);
    const given = part === entry && toldName(part);
    if (given) return given;
    if (!entry && [...own.querySelectorAll(things)].some(isApart)) return undefined;
    if (hasWords(wordsIn(part))) return shortName(wordsIn(part)) && shownName(part);
    if (part === entry) return undefined;
  }
  return undefined;
}
