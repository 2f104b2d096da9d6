import { headRowOver, isNameOfRow } from '../../../find/index.ts';
import {
  cells,
  getTextFromElement,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
} from '../../../model/page/dom/index.ts';
import { compactWhitespace, type ElementSelector } from '../../../model/page/index.ts';

/** Nobody reads a longer one. */
const longestName = 60;
/** An icon may lie in some boxes that have no words either. */
const mostBoxes = 3;
/** Stars and dots come in rows of at least as many. */
const fewestAlike = 3;

const fields = 'input, select, textarea';
const rows = 'tr, li, [role=row], [role=listitem]';

const hasWords = (text: string | null | undefined): boolean => /[\p{L}\p{N}]/u.test(text ?? '');

type SpokenNames = Pick<ElementSelector, 'spoken_name' | 'spoken_place' | 'spoken_row'>;

/** What people say of an element that shows no words of its own, and of one that each row has. For the sentences only. */
export function spokenNamesOf(element: Element, selector: ElementSelector): SpokenNames {
  const row = rowOf(element, selector);
  const names = nameOf(element, selector);
  return { ...names, ...(row && row !== names.spoken_name && { spoken_row: row }) };
}

function nameOf(element: Element, { text, label, tag_name }: ElementSelector): SpokenNames {
  const isField = membersOf(element).matches(fields);
  if (tag_name === 'body' || (isField ? label : hasWords(text))) return {};
  const inBoxes = isField ? {} : nameInBoxes(element);
  if (inBoxes.spoken_name) return inBoxes;
  const name =
    ((isField || membersOf(element).matches(cells)) && columnOf(element)) ||
    nameOfComponent(element) ||
    (!isField && nameOfCell(element));
  return name ? { spoken_name: name } : {};
}

/** An icon is called as the box that holds nothing else. Of several in one box each has its place, as the stars of a rating. */
function nameInBoxes(element: Element): SpokenNames {
  let place: string | undefined;
  let part: Element | null = element;
  for (let level = 0; part && level <= mostBoxes; level++) {
    const name = givenName(part);
    if (name) return { spoken_name: name, ...(place && { spoken_place: place }) };
    place ??= placeAmongAlike(part);
    part = parentElementOf(part);
    if (part && hasWords(membersOf(part).textContent)) break;
  }
  return {};
}

function placeAmongAlike(part: Element): string | undefined {
  const beside = Array.from(membersOf(parentElementOf(part) ?? document.body).children);
  const alike = beside.filter(each => each.localName === part.localName);
  return alike.length < fewestAlike ? undefined : String(alike.indexOf(part) + 1);
}

/** What the page calls it, for those who cannot see it or rest the pointer there. */
function givenName(element: Element): string | undefined {
  const own = membersOf(element);
  const names = [
    labelOf(element),
    own.getAttribute('aria-label'),
    // Editors also tell there how to get help.
    own.getAttribute('aria-label')?.split('. ')[0],
    own.getAttribute('title'),
    own.querySelector('title')?.textContent,
    // Words that only a wider window shows.
    own.textContent,
  ];
  return names.map(shortName).find(Boolean);
}

function labelOf(element: Element): string {
  const own = membersOf(element);
  const root = membersOf(maybeGetRootNode(element) as ParentNode);
  const ids = own.getAttribute('aria-labelledby')?.trim().split(/\s+/) ?? [];
  const labels = ids.map(id => root.querySelector(`[id="${CSS.escape(id)}"]`));
  if (own.id) labels.push(root.querySelector(`label[for="${CSS.escape(own.id)}"]`));
  return labels.map(label => label?.textContent ?? '').join(' ');
}

const shortName = (text: string | null | undefined): string | undefined => {
  const name = compactWhitespace(text ?? '').replace(/\s*:$/, '');
  return hasWords(name) && name.length <= longestName ? name : undefined;
};

/** What has no words in a cell is told by it: a day of a calendar by its date. */
function nameOfCell(element: Element): string | undefined {
  const day = membersOf(element).closest('[data-date]')?.getAttribute('data-date');
  const isDay = day && /^\d{4}-\d\d-\d\d$/.test(day);
  if (isDay) return new Date(`${day}T12:00`).toLocaleDateString('en-GB', { day: 'numeric', month: 'long' });
  const cell = membersOf(element).closest(cells);
  return cell && cell !== element ? shortName(labelOf(cell) || cell.getAttribute('aria-label')) : undefined;
}

/** What the page calls the component in whose shadow tree the element is. */
function nameOfComponent(element: Element): string | undefined {
  const root = maybeGetRootNode(element);
  return root instanceof ShadowRoot ? givenName(root.host) : undefined;
}

/** What the head of the table says above the element. */
function columnOf(element: Element): string | undefined {
  const cell = membersOf(element).closest<HTMLElement>(cells);
  if (!cell) return undefined;
  const table = membersOf(cell).closest('table, [role=grid], [role=treegrid], [role=table]');
  const at = cell.getAttribute('aria-colindex');
  const head =
    cell instanceof HTMLTableCellElement
      ? headRowOver(cell)?.cells[cell.cellIndex]
      : at && table?.querySelector(`[role=columnheader][aria-colindex="${CSS.escape(at)}"]`);
  // Tables whose head stays in view show a copy of it, and hide their own.
  return head && head !== cell ? shortName(getTextFromElement(head) || head.textContent) : undefined;
}

/** The row's own name is known in small letters and without its marks; people know it as the page writes it. */
function rowOf(element: Element, recorded: ElementSelector) {
  const { own_row: known = '', namesakes = '', text = '' } = recorded;
  const isOneOfSeveral = Number(namesakes.split('/')[1]) > 1;
  const row = membersOf(element).closest(`:is(${rows}):not(:has(th + th, [role=columnheader]))`);
  if (!known.includes(',') || !isOneOfSeveral || !row) return undefined;
  const texts = document.createTreeWalker(row, NodeFilter.SHOW_TEXT);
  const found: string[] = [];
  while (texts.nextNode()) {
    const { data } = texts.currentNode as Text;
    if (isNameOfRow(recorded, data) && !text.includes(data.trim())) found.push(data);
  }
  return shortName(found.join(' '));
}
