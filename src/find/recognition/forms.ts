import { getInputLabelFromElement, membersOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { kindsAskedBy } from './asks.ts';
import { once } from './row-lists.ts';

/** What is asked beside a user name or the like, in words that each form has for it: "password". */
export function ownFormOf(recorded: ElementSelector, field: Element): string | undefined {
  const form = kindsAskedBy(recorded).length ? formOf(field) : null;
  if (!form) return undefined;
  const others = fieldsIn(form).filter(other => other !== field);
  const kinds = [...new Set(others.flatMap(readKinds))];
  return kinds.length ? [...kinds, countWritten(form)].join(' ') : undefined;
}

/** Who registers is asked for more than who he is and a password. */
const mostToLogIn = 2;

const toWriteIn =
  ':not([type=checkbox], [type=radio], [type=file], [type=submit], [type=button], [type=reset], [type=image])';

const countWritten = (form: Element): number =>
  fieldsIn(form).filter(
    field => membersOf(field).matches(toWriteIn) && membersOf(field).getClientRects().length > 0,
  ).length;

/** Nobody logs in where others are invited: a user name is another one where none of the rest is asked. */
export function createFormComparison({ own_form: recorded }: ElementSelector): (field: Element) => boolean {
  if (!recorded) return () => true;
  const known = recorded.split(' ');
  // Steps recorded earlier do not say how many there were.
  const count = Number(known.at(-1));
  const isKnown = (field: Element) => readKinds(field).some(kind => known.includes(kind));
  const knownIn = once((form: Element) => fieldsIn(form).filter(isKnown));
  return field => {
    const form = formOf(field);
    if (!form) return true;
    const asksForMore = () => countWritten(form) > mostToLogIn;
    return knownIn(form).some(other => other !== field) && (!count || asksForMore() === count > mostToLogIn);
  };
}

const formOf = (field: Element): Element | null => membersOf(field).closest('form');

const fieldsIn = (form: Element): Element[] => [
  ...membersOf(form).querySelectorAll('textarea, input:not([type=hidden])'),
];

function readKinds(field: Element): string[] {
  const { localName } = membersOf(field);
  const read = (attribute: string) => membersOf(field).getAttribute(attribute) ?? '';
  return kindsAskedBy({
    tag_name: localName,
    inputElementType: read('type'),
    name: read('name'),
    autocomplete: read('autocomplete'),
    placeholder: read('placeholder'),
    aria_label: read('aria-label'),
    label: getInputLabelFromElement(field) ?? '',
  });
}
