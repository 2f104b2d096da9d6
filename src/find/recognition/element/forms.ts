import { getInputLabelFromElement, membersOf } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { once } from '../../selectors/once.ts';
import { kindsAskedBy } from './asks.ts';
import { keepsItsOwnCodes } from './codes.ts';
import { compareSurroundings } from './surroundings.ts';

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
/** So much stays around a field when its form asks for one thing more. Less does where people register. */
const enoughOfForm = 0.8;

/** Who searches a list for his country is asked for no more than the country. */
const toWriteIn =
  ':not([type=checkbox], [type=radio], [type=file], [type=submit], [type=button], [type=reset], [type=image], [type=search], [role=combobox])';

const countWritten = (form: Element): number =>
  fieldsIn(form).filter(
    field => membersOf(field).matches(toWriteIn) && membersOf(field).getClientRects().length > 0,
  ).length;

/** Nobody logs in where others are invited: a user name is another one where none of the rest is asked. */
export function createFormComparison(recorded: ElementSelector): (field: Element) => boolean {
  const { own_form: own, text_before: before = '', text_after: after = '' } = recorded;
  if (!own) return () => true;
  const known = own.split(' ');
  // Steps recorded earlier do not say how many there were.
  const count = Number(known.at(-1));
  const isKnown = (field: Element) => readKinds(field).some(kind => known.includes(kind));
  const knownIn = once((form: Element) => fieldsIn(form).filter(isKnown));
  return field => {
    const form = formOf(field);
    if (!form) return true;
    const isAsLong = () => countWritten(form) > mostToLogIn === count > mostToLogIn;
    // A shop may ask for its number, too.
    const isSame = () =>
      keepsItsOwnCodes(recorded, field) &&
      (compareSurroundings({ before, after }, [field]).get(field) ?? 0) >= enoughOfForm;
    return knownIn(form).some(other => other !== field) && (!count || isAsLong() || isSame());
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
