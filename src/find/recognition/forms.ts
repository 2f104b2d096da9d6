import { getInputLabelFromElement, membersOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { kindsAskedBy } from './asks.ts';
import { once } from './row-lists.ts';

/** What is asked beside a user name or the like, in words that each form has for it: "password". */
export function ownFormOf(recorded: ElementSelector, field: Element): string | undefined {
  const form = kindsAskedBy(recorded).length ? formOf(field) : null;
  if (!form) return undefined;
  const others = fieldsIn(form).filter(other => other !== field);
  return [...new Set(others.flatMap(readKinds))].join(' ') || undefined;
}

/** Nobody logs in where others are invited: a user name is another one where none of the rest is asked. */
export function createFormComparison({ own_form: recorded }: ElementSelector): (field: Element) => boolean {
  if (!recorded) return () => true;
  const known = recorded.split(' ');
  const isKnown = (field: Element) => readKinds(field).some(kind => known.includes(kind));
  const knownIn = once((form: Element) => fieldsIn(form).filter(isKnown));
  return field => {
    const form = formOf(field);
    return !form || knownIn(form).some(other => other !== field);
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
