import { getInputLabelFromElement, membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { kindsAskedBy } from './asks.ts';
import { once } from './row-lists.ts';

/** The part of the page that says what is done with what is written in the field. */
export function formOf(field: Element): Element {
  let form = field;
  for (let part = parentElementOf(field); part; part = parentElementOf(part)) {
    form = part;
    const isForm = membersOf(part).matches('form') || membersOf(part).querySelector('form, button');
    if (isForm && membersOf(part).textContent?.trim()) break;
  }
  return form;
}

/** What is asked beside a user name or the like, in words that each form has for it: "password". */
export function ownFormOf(recorded: ElementSelector, field: Element): string | undefined {
  if (!kindsAskedBy(recorded).length) return undefined;
  const others = fieldsIn(formOf(field)).filter(other => other !== field);
  return [...new Set(others.flatMap(readKinds))].join(' ') || undefined;
}

/** Nobody logs in where others are invited: a user name is another one where none of the rest is asked. */
export function createFormComparison({ own_form: recorded }: ElementSelector): (field: Element) => boolean {
  if (!recorded) return () => true;
  const known = recorded.split(' ');
  const isKnown = (field: Element) => readKinds(field).some(kind => known.includes(kind));
  const knownIn = once((form: Element) => fieldsIn(form).filter(isKnown));
  return field => knownIn(formOf(field)).some(other => other !== field);
}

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
