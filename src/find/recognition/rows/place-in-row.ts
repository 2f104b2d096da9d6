import { getElementByXpath, isDisplayed, membersOf, textIn } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { buttons, cells } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import type { ListedRow } from './repeated-rows.ts';

const fields = 'select, textarea, input:not([type=button], [type=submit], [type=reset], [type=image])';

/**
 * Whether the others of its list have something else to say where the element stands, as in the columns of a table. What
 * can be pressed is known by its name: another row may offer something else in its place.
 */
export function isToldByPlace(element: Element, { row, others }: ListedRow, path: string): boolean {
  if (membersOf(element).matches(fields)) return true;
  const name = nameOf(element);
  const pressed = membersOf(element).closest(`${buttons}, a`);
  const isPressed = Boolean(pressed && pressed !== row && membersOf(row).contains(pressed));
  if (!isPressed && !(pointsAt(element) && !pointsAt(row)))
    return Boolean(name) || membersOf(element).matches(cells);
  const names = [name, ...others.flatMap(other => nameOf(getElementByXpath(path, other)) || [])];
  if (!name || names.length <= others.length / 2 || new Set(names).size < names.length) return false;
  const [first = [], ...more] = names.map(each => splitWords(each));
  // "Edit Ann", "Edit Bob".
  const isButton = pressed && membersOf(pressed).matches(buttons);
  return !isButton || first.some(word => more.every(words => words.includes(word)));
}

const nameOf = (element: Element | null): string =>
  element ? (membersOf(element).getAttribute('aria-label') ?? textIn(element)).trim() : '';

const pointsAt = (element: Element): boolean => getComputedStyle(element).cursor === 'pointer';

/** A column may have got another place, and keep its class. */
export function findByPlace(
  { place_in_row: path, class_name, tag_name = '*' }: ElementSelector,
  row: Element,
): Element | undefined {
  if (!path) return undefined;
  const inPlace = getElementByXpath(path, row);
  const hasClass = (element: Element | null) => element?.getAttribute('class') === class_name;
  const ofClass =
    class_name && !hasClass(inPlace)
      ? [...membersOf(row).querySelectorAll(CSS.escape(tag_name))].filter(hasClass)
      : [];
  const found = ofClass.length === 1 ? ofClass[0]! : inPlace;
  return found && isDisplayed(found) ? found : undefined;
}
