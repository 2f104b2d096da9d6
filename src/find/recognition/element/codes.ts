import { elementAround, membersOf } from '../../../model/page/dom/index.ts';
import { type ElementSelector, ignoreValueAttribute } from '../../../model/page/index.ts';
import { areDrawnAlike } from './drawn-ids.ts';

/** What developers tell elements apart by, and the attribute that holds it. */
const codeAttributes = {
  id: 'id',
  name: 'name',
  href: 'href',
  for_attr: 'for',
  data_testid: 'data-testid',
  data_test_id: 'data-test-id',
  test_id: 'test-id',
  data_automation_id: 'data-automation-id',
  automationid: 'automationid',
  objectid: 'objectid',
  data_verazud_element_id: 'data-verazud-element-id',
  data_id: 'data-id',
  data_name: 'data-name',
  data_value: 'data-value',
  data_target: 'data-target',
  data_prop: 'data-prop',
  index: 'index',
  item: 'item',
  ng_model: 'ng-model',
  value: 'value',
} as const satisfies Partial<Record<keyof ElementSelector, string>>;

const codeKeys = Object.keys(codeAttributes) as (keyof typeof codeAttributes)[];

/** Ids are often made up anew, and what a click runs is written anew before an id is. */
const weightOf = (attribute: string): number =>
  attribute === 'id' ? 0.9 : attribute.startsWith('on') ? 0.5 : 1;

export interface CodeComparison {
  /** As recorded, and on no other element or at least on none of the same name, neither then nor now. */
  kept: number;
  changed: number;
}

/** Before an attribute that tells an element only from those of its name: several links may lead to one page. */
const amongNamesakes = '~';

/** For many elements that are compared with one. */
export function createCodeComparison(
  recorded: ElementSelector,
  namesakes: readonly Element[],
): (found: Element) => CodeComparison {
  const own = recorded.namesakes ? (recorded.unique_attributes ?? '').split(' ') : undefined;
  const codes = codesOf(recorded).flatMap(([attribute, before]) => {
    // Nobody gives two elements the same id.
    const isOwn = own ? own.includes(attribute) : attribute !== 'href';
    const counts = isOwn || own?.includes(amongNamesakes + attribute);
    return counts ? [{ attribute, before, isOwn }] : [];
  });
  return found => {
    const comparison: CodeComparison = { kept: 0, changed: 0 };
    const read = membersOf(found);
    for (const { attribute, before, isOwn } of codes) {
      const now = read.getAttribute(attribute);
      // The third option of another question is no other answer.
      const isOther = attribute === 'value' && (recorded.name ?? '') !== (read.getAttribute('name') ?? '');
      if (!now || isOther || !(isOwn || namesakes.includes(found))) continue;
      if (references.includes(attribute) && isDrawnAnew(before, now, read.getRootNode())) continue;
      const weight = weightOf(attribute);
      if (!isSameCode(attribute, before, now)) comparison.changed += weight;
      else if (isOnlyOne(found, attribute, isOwn ? undefined : namesakes)) comparison.kept += weight;
    }
    return comparison;
  };
}

/** Whether all that told it from every other element does so still: then nobody else can be it. */
export function keepsItsOwnCodes(recorded: ElementSelector, found: Element): boolean {
  const own = recorded.unique_attributes?.split(' ') ?? [];
  const isKept = (mark: string) => {
    const attribute = mark.replace(amongNamesakes, '');
    const before = codeOf(recorded, attribute);
    const now = membersOf(found).getAttribute(attribute);
    return before !== undefined && now !== null && isSameCode(attribute, before, now);
  };
  return own.every(isKept) && own.some(mark => !mark.startsWith(amongNamesakes) && isOnlyOne(found, mark));
}

const codeOf = (recorded: ElementSelector, attribute: string): string | undefined => {
  const key = codeKeys.find(each => codeAttributes[each] === attribute);
  return key ? recorded[key] : recorded.other_attributes?.find(({ id }) => id === attribute)?.value;
};

const isSameCode = (attribute: string, before: string, now: string): boolean =>
  now === before || (attribute === 'href' && placeOf(now) === placeOf(before));

export const leadsToSame = (before: string, now: string | null): boolean =>
  isSameCode('href', before, now ?? '');

/** What ties elements to each other, and is made up by whatever draws them. */
const references = ['id', 'name', 'for', 'data-target'];

/** React numbers what it draws, in digits up to "v": ":r1a:", "_r_2_". "user_role_id" is none of that, nor "form:rows:0". */
const countedByLibrary = /(?:[:«]r|_r_)(?:[\da-v]{1,2}|\d[\da-v]{2,3})[:»_]/;

/** Such as "x7k2m9qwe" in "input-x7k2m9qwe", a time in milliseconds, or what is unique in all the world. */
const drawnParts = new RegExp(
  [
    /[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}/,
    /\d{8,}/,
    countedByLibrary,
    /(?<=[a-z][-_:])(?=[a-z]*\d)(?=\d*[a-z])[a-z\d]{6,12}(?=$|[-_:])/,
  ]
    .map(({ source }) => source)
    .join('|'),
);

/** Letters and digits that make no word, such as "j6NMEFByDrJMkEqU0jkQz". */
export const isDrawnAtRandom = (value: string): boolean =>
  /^[\w-]{16,}$/.test(value) && value.match(/[a-z]+|[A-Z]+|\d+/g)!.length > value.length / 3;
/** In milliseconds: when the page was drawn. */
const moment = /(?<!\d)1\d{12}(?!\d)/;
/** There it may be the number of a record. */
const ofRecords = /(?:id|key|ref|record|row|item|value)$/i;

const mostLengthsApart = 6;
/** Random numbers that are written in letters may begin with a zero, which is left out. */
const mostLettersMore = 2;

export const holdsDrawnPart = (id: string): boolean => drawnParts.test(id);

/** "dwzn60" and "f1dedu" of "input_dwzn60_name" and "input_f1dedu_name". */
function partsThatDiffer(a: string, b: string): [string, string] {
  let start = 0;
  while (start < a.length && a[start] === b[start]) start++;
  const [end = ''] = /(?:[-_:][a-z]+)*$/i.exec(a)!;
  const isEndShared = b.endsWith(end) && start + end.length <= Math.min(a.length, b.length);
  return [a, b].map(each => each.slice(start, isEndShared ? each.length - end.length : undefined)) as [
    string,
    string,
  ];
}

/** Letters between digits that make no word. */
const shuffled = /^(?=.*\d)(?=.*[a-z])(?!.*[a-z]{5})[a-z\d]{5,}$/i;
/** One of them may hold what looks like a word by chance. */
const areDrawn = (parts: readonly string[]): boolean =>
  parts.some(part => shuffled.test(part)) &&
  parts.every(part => /^(?=.*\d)(?=.*[a-z])[a-z\d]{5,}$/i.test(part));

/** Some component libraries draw their ids whenever the page loads: another one says nothing. */
export function isDrawnAnew(before: string, now: string, root: Node = document): boolean {
  const parts = partsThatDiffer(before, now);
  const [letters, lettersNow] = parts.map(part => part.replace(/\d/g, ''));
  // "col2name" is the next one beside "col1name".
  const isNearlyAsLong = Math.abs(before.length - now.length) <= mostLettersMore;
  if (isNearlyAsLong && letters !== lettersNow && (areDrawn(parts) || areDrawnAlike(before, now, root)))
    return true;
  const [start, ...others] = before.split(drawnParts);
  const end = others.at(-1);
  if (end === undefined || now === before) return false;
  const isAsLong = Math.abs(now.length - before.length) <= mostLengthsApart;
  return isAsLong && now.startsWith(start!) && now.endsWith(end);
}

const counters = ['id', 'for', 'index', 'item', 'value'];
/** As forms send lists: "items[3][count]", "items.3.count", "items-3-count". */
const index = /[[.-]\d+(?:[\].-]|$)/;
const recordNumbers = ['data-id', 'data-value'];
/** What a page writes for its own scripts and tests, and what is done on a click: "track-id", "ng-click". */
const forScripts = /^data-|^on|(?:-id|-?name|-key|-?click|-action|-?test)$/i;

/** "row-3" beside "row-4" says where an element stands, not which one it is: with a row more, it is another's. */
function isCounted(element: Element, attribute: string, value: string): boolean {
  const isOfPlace = forScripts.test(attribute) && attribute !== 'name' && !recordNumbers.includes(attribute);
  const isIndexed = attribute === 'name' && index.test(value);
  if (!isOfPlace && !isIndexed && !counters.includes(attribute)) return false;
  return (
    countedByLibrary.test(value) ||
    isBesideNext(element, attribute, value) ||
    (attribute === 'id' && isCountedByKind(element, value))
  );
}

/** Of these there are few, and no record of a list has one for itself. */
const setByHand = ['separator', 'slider', 'spinbutton'];

/**
 * Components count what they draw, in the order in which it loads: "slider-1" says no more than that it is a slider, and
 * "input-x-checkbox-27" that it lies in an x-checkbox.
 */
function isCountedByKind(element: Element, id: string): boolean {
  const role = membersOf(element).getAttribute('role') ?? '';
  const tags = [element, elementAround(element)].map(each => (each ? membersOf(each).localName : ''));
  const kinds = [role].filter(each => setByHand.includes(each)).concat(tags.filter(tag => tag.includes('-')));
  return kinds.some(kind => new RegExp(`(?:^|[-_])${kind}[-_]?\\d{1,4}(?:$|[-_])`).test(id));
}

/** Whether another one has the number before or after its own. */
function isBesideNext(element: Element, attribute: string, value: string): boolean {
  const root = membersOf(membersOf(element).getRootNode() as ParentNode);
  // Texts from office programs bring tags such as "o:p".
  const tag = CSS.escape(membersOf(element).localName);
  const isThere = (other: string) =>
    root.querySelector(`${tag}[${CSS.escape(attribute)}="${CSS.escape(other)}"]`) !== null;
  return Array.from(value.matchAll(/\d{1,5}/g)).some(({ 0: number, index }) =>
    [1, -1].some(step =>
      isThere(value.slice(0, index) + countOn(number, step) + value.slice(index + number.length)),
    ),
  );
}

/** "/n/901" beside "/n/902" may be the second of a list, or the 901st of all. */
export const hasCountedAddress = (element: Element): boolean =>
  isBesideNext(element, 'href', membersOf(element).getAttribute('href') ?? '');

/** As wide as it was: "ctl09", "ctl10". */
const countOn = (number: string, step: number): string =>
  String(Number(number) + step).padStart(number.length, '0');

const fewestCounted = 3;

/** "/cart/remove/1" and "w2" count the rows of a list from its start: without one of them, the next takes its number. */
export function countsPlaces(element: Element, mark: string, namesakes: readonly Element[]): boolean {
  const attribute = mark.replace(amongNamesakes, '');
  const isId = ['id', 'for'].includes(attribute);
  if (!isId && !['href', 'name'].includes(attribute)) return false;
  // Addresses are recorded whole.
  const read = (each: Element) => membersOf(each).getAttribute(attribute) ?? '';
  const value = read(element);
  const values = namesakes.map(read);
  return Array.from(value.matchAll(/\d{1,5}/g)).some(({ 0: number, index }) => {
    const [start, end] = [value.slice(0, index), value.slice(index + number.length)];
    const numbers = values
      .filter(each => each.startsWith(start) && each.endsWith(end))
      .map(each => each.slice(start.length, each.length - end.length))
      .filter(each => /^\d+$/.test(each))
      .map(Number);
    const [first = 0, second = 0] = numbers;
    // Libraries number all that they draw: each row takes as many.
    const step = isId ? second - first : 1;
    const isFromStart = isId ? step > 0 : first < 2;
    return (
      numbers.length >= fewestCounted &&
      isFromStart &&
      numbers.every((each, at) => each === first + at * step)
    );
  });
}

/** The attributes by which the element can be told from all others, or at least from those of its name. */
export const uniqueAttributesOf = (
  recorded: ElementSelector,
  element: Element,
  namesakes: readonly Element[],
): string[] =>
  codesOf(recorded).flatMap(([attribute, value]) => {
    if (isCounted(element, attribute, value)) return [];
    if (isOnlyOne(element, attribute)) return [attribute];
    const isOwnName = namesakes.length > 1 && isOnlyOne(element, attribute, namesakes);
    return isOwnName ? [amongNamesakes + attribute] : [];
  });

/** A caption is a name, and what somebody typed is neither. */
const isValueCode = (recorded: ElementSelector): boolean =>
  !ignoreValueAttribute(recorded) && (recorded.tag_name !== 'input' || recorded.inputElementType === 'radio');

const states =
  /-(?:state|(?:un)?checked|selected|active|focus(?:ed)?|hover(?:ed)?|highlighted|open|expanded|pressed|disabled)$/;

/** Any element may be pointed at, open or chosen at the time. */
const isState = (attribute: string, value: string): boolean =>
  states.test(attribute) || ['true', 'false'].includes(value);

type Code = [attribute: string, value: string];

function codesOf(recorded: ElementSelector): Code[] {
  const own = Object.entries(codeAttributes)
    .filter(([key]) => key !== 'value' || isValueCode(recorded))
    .map(([key, attribute]): [string, unknown] => [attribute, recorded[key as keyof ElementSelector]]);
  const others = (recorded.other_attributes ?? [])
    .filter(({ id, value, is_truncated }) => forScripts.test(id) && !is_truncated && !isState(id, value))
    .filter(({ id, value }) => ofRecords.test(id) || !(isDrawnAtRandom(value) || moment.test(value)))
    .map(({ id, value }): [string, unknown] => [id, value]);
  return [...own, ...others].filter(
    (code): code is Code => typeof code[1] === 'string' && code[1] !== '' && !leadsNowhere(code[1]),
  );
}

/** Nor does the address of what the page has made itself say anything: it is another one at each load. */
export const leadsNowhere = (value: string): boolean => /#!?$|^(?:javascript|blob):/i.test(value);

const numberOfRecord = /^\d{3,}$/;

/** Servers and folders change, the page itself stays the same, and so does the record: "/orders/1044/edit". */
function placeOf(address: string): string {
  if (!URL.canParse(address, document.baseURI)) return address;
  const { host, pathname, search, hash } = new URL(address, document.baseURI);
  const folders = pathname.split('/').filter(Boolean);
  const page = folders.pop() ?? host;
  return [...folders.filter(folder => numberOfRecord.test(folder)), page].join('/') + search + hash;
}

/** Addresses take long to read. Nearly all of a page's links can be told apart by what their last part says. */
function createPlaceComparison(address: string): (other: string) => boolean {
  const place = placeOf(address);
  const [word = ''] = place.match(/[a-z\d]+/gi)?.toSorted((a, b) => b.length - a.length) ?? [];
  const hasPathOfItsOwn = (other: string) => /^[^?#]*[\w%]/.test(other);
  const isOfPage = address.includes(place);
  return other =>
    other === address ||
    (!(isOfPage && hasPathOfItsOwn(other) && !other.includes(word)) && placeOf(other) === place);
}

function isOnlyOne(element: Element, attribute: string, among?: readonly Element[]): boolean {
  const read = membersOf(element);
  const value = read.getAttribute(attribute) ?? '';
  const isLink = attribute === 'href';
  const leadsThere = isLink ? createPlaceComparison(value) : undefined;
  // Each question of a form may be answered with "yes".
  const group = attribute === 'value' ? read.getAttribute('name') : undefined;
  const carries = (other: Element) => {
    const its = membersOf(other).getAttribute(attribute) ?? '';
    if (leadsThere) return leadsThere(its);
    return its === value && (!group || membersOf(other).getAttribute('name') === group);
  };
  const query = isLink ? 'a[href]' : `[${CSS.escape(attribute)}="${CSS.escape(value)}"]`;
  const root = membersOf(read.getRootNode() as ParentNode);
  return Array.from(among ?? root.querySelectorAll(query)).filter(carries).length === 1;
}

/** Whether developers call both by the same name. */
export const shareCode = (a: ElementSelector, b: ElementSelector): boolean => {
  const codes = new Map(codesOf(b));
  return codesOf(a).some(([attribute, value]) => codes.get(attribute) === value);
};
