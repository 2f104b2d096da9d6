import { elementsAtPoint, membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import { wordsOfMakers } from './spoken-icons.ts';

const mostBoxes = 6;
const mostParts = 6;
/** Of a drawing, for what it is drawn on. */
const mostOfIt = 0.8;

/** What people call a large part of the page in which things lie, where it is no page to them. */
export function kindOfWhole(element: Element): 'map' | 'picture' | 'drawing' | undefined {
  if (isOfMap(element)) return 'map';
  const { left, top, right, bottom } = membersOf(element).getBoundingClientRect();
  const [x, y] = [
    (Math.max(left, 0) + Math.min(right, innerWidth)) / 2,
    (Math.max(top, 0) + Math.min(bottom, innerHeight)) / 2,
  ];
  // Layers that are pulled lie over what people see.
  const drawing = element instanceof SVGElement ? element.ownerSVGElement : null;
  const beneath = [element, ...(drawing ? [drawing] : elementsAtPoint(x, y))];
  const shown = beneath.find(
    each => membersOf(each).matches('img, video, canvas, svg') && coversMost(element, each),
  );
  return shown && (membersOf(shown).matches('img, video') ? 'picture' : 'drawing');
}

function isOfMap(element: Element): boolean {
  const parts = Array.from(membersOf(element).querySelectorAll('*')).slice(0, mostParts);
  for (
    let box: Element | null = element;
    box && parts.length < mostBoxes + mostParts;
    box = parentElementOf(box)
  )
    parts.push(box);
  return parts.some(part => wordsOfMakers(part).some(word => ['map', 'maps'].includes(word)));
}

/** Either lies in the other, or nearly so. */
function coversMost(element: Element, shown: Element): boolean {
  const [one, other] = [element, shown].map(each => membersOf(each).getBoundingClientRect());
  const width = Math.min(one!.right, other!.right) - Math.max(one!.left, other!.left);
  const height = Math.min(one!.bottom, other!.bottom) - Math.max(one!.top, other!.top);
  const smaller = Math.min(one!.width * one!.height, other!.width * other!.height);
  return Math.min(width, height) > 0 && width * height >= smaller * mostOfIt;
}

const lists = ['select', 'selection', 'selector'];
const entriesOfLists = ['option', 'options', 'menu', 'item', 'dropdown', 'tag', 'tab'];

/** Components draw a list as a box that shows what was chosen there. */
export function isDrawnList(element: Element): boolean {
  let box: Element | null = element;
  for (let level = 0; box && level < mostBoxes; level++, box = parentElementOf(box)) {
    const said = wordsOfMakers(box);
    if (membersOf(box).matches('button, a, label') || said.some(word => entriesOfLists.includes(word)))
      return false;
    if (said.some(word => lists.includes(word))) return true;
  }
  return false;
}
