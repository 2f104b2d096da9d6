import { type ElementSelector, ignoreValueAttribute } from '../../model/page/index.ts';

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

/** Ids are often made up anew. */
const weightOfId = 0.9;

export interface CodeComparison {
  /** As recorded, and on no other element, neither then nor now. */
  kept: number;
  changed: number;
}

export function compareCodes(recorded: ElementSelector, found: Element): CodeComparison {
  const comparison: CodeComparison = { kept: 0, changed: 0 };
  const { namesakes, unique_attributes = '' } = recorded;
  const own = namesakes && unique_attributes.split(' ');
  for (const [attribute, before] of codesOf(recorded)) {
    const now = found.getAttribute(attribute);
    // Several links may lead to one page; nobody gives two elements the same id.
    const isOwn = own ? own.includes(attribute) : attribute !== 'href';
    // The third option of another question is no other answer.
    const isOther = attribute === 'value' && (recorded.name ?? '') !== (found.getAttribute('name') ?? '');
    if (!now || !isOwn || isOther) continue;
    const isSame = attribute === 'href' ? placeOf(now) === placeOf(before) : now === before;
    const weight = attribute === 'id' ? weightOfId : 1;
    if (!isSame) comparison.changed += weight;
    else if (isOnlyOne(found, attribute, now)) comparison.kept += weight;
  }
  return comparison;
}

/** The attributes by which the element can be told from all others. */
export const uniqueAttributesOf = (recorded: ElementSelector, element: Element): string[] =>
  codesOf(recorded)
    .map(([attribute]) => attribute)
    .filter(attribute => isOnlyOne(element, attribute, element.getAttribute(attribute) ?? ''));

/** A caption is a name, and what somebody typed is neither. */
const isValueCode = (recorded: ElementSelector): boolean =>
  !ignoreValueAttribute(recorded) && (recorded.tag_name !== 'input' || recorded.inputElementType === 'radio');

function codesOf(recorded: ElementSelector): [attribute: string, value: string][] {
  const own = Object.entries(codeAttributes)
    .filter(([key]) => key !== 'value' || isValueCode(recorded))
    .map(([key, attribute]): [string, unknown] => [attribute, recorded[key as keyof ElementSelector]]);
  const others = (recorded.other_attributes ?? [])
    .filter(({ id, is_truncated }) => id.startsWith('data-') && !is_truncated)
    .map(({ id, value }): [string, unknown] => [id, value]);
  return [...own, ...others].filter(
    (code): code is [string, string] =>
      typeof code[1] === 'string' && code[1] !== '' && !leadsNowhere(code[1]),
  );
}

const leadsNowhere = (value: string): boolean => /#$|^javascript:/i.test(value);

/** Servers and folders change, the page itself stays the same. */
function placeOf(address: string): string {
  if (!URL.canParse(address, document.baseURI)) return address;
  const { host, pathname, search, hash } = new URL(address, document.baseURI);
  return (pathname.split('/').filter(Boolean).at(-1) ?? host) + search + hash;
}

function isOnlyOne(element: Element, attribute: string, value: string): boolean {
  const root = element.getRootNode() as ParentNode;
  if (attribute !== 'href') {
    const carriers = root.querySelectorAll(`[${CSS.escape(attribute)}="${CSS.escape(value)}"]`);
    // Each question of a form may be answered with "yes".
    const group = attribute === 'value' ? element.getAttribute('name') : undefined;
    const rivals = Array.from(carriers).filter(each => !group || each.getAttribute('name') === group);
    return rivals.length === 1;
  }
  const place = placeOf(value);
  const leadsThere = (link: Element) => placeOf(link.getAttribute('href') ?? '') === place;
  return Array.from(root.querySelectorAll('a[href]')).filter(leadsThere).length === 1;
}

/** Whether developers call both by the same name. */
export const shareCode = (a: ElementSelector, b: ElementSelector): boolean => {
  const codes = new Map(codesOf(b));
  return codesOf(a).some(([attribute, value]) => codes.get(attribute) === value);
};
