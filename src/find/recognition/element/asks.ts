import type { ElementSelector } from '../../../model/page/index.ts';
import { partOf } from './parts.ts';

/** What forms call in many ways, under the name that browsers have for it. */
const kinds = {
  email: /^(?:e-?mail(?:[ -]?address)?|メール(?:アドレス)?)$/,
  tel: /^(?:(?:tele)?phone(?: ?(?:number|no))?|mobile|電話(?:番号)?)$/,
  username: /^(?:user ?name|login|ユーザー名)$/,
};

/** Such as a user name: many forms ask for it, each for something else. */
export function kindsAskedBy(field: ElementSelector): string[] {
  if (partOf(field) === 'password') return ['password'];
  if (partOf(field) !== 'written') return [];
  return [...hintsOf(field).map(wantedBy), ...codesOf(field)].filter(isKind);
}

/** They only say how a browser may help. */
const helps = ['', 'on', 'off', 'new-password', 'current-password'];

/**
 * Whether two fields ask for the same, however they ask: "Enter your email…" and "Email address". What browsers may fill in
 * says so in every language.
 */
export function createAskComparison(
  recorded: ElementSelector,
): (found: ElementSelector) => 'in other words' | 'by its kind' | undefined {
  if (partOf(recorded) !== 'written') return () => undefined;
  const [foremost = ''] = hintsOf(recorded).map(wantedBy);
  const codes = codesOf(recorded);
  return found => {
    if (partOf(found) !== 'written') return undefined;
    const hints = hintsOf(found).map(wantedBy);
    if (foremost && hints.includes(foremost)) return 'in other words';
    const [asked, asks] = [
      [foremost, ...codes],
      [...hints, ...codesOf(found)],
    ];
    return asks.some(ask => ask && asked.includes(ask)) ? 'by its kind' : undefined;
  };
}

const hintsOf = ({ label, aria_label, placeholder, title_attr }: ElementSelector): string[] =>
  [label, aria_label, placeholder, title_attr].filter(hint => hint !== undefined);

/** Requests name it last in English, and first in Japanese. */
const wantedBy = (hint: string): string =>
  kindOf(hint.toLowerCase().replace(/^.*\b(?:your|enter|type|an?)\s+|を.*$|^お|[^\p{L}\p{N}]+$/gu, ''));

function codesOf({
  inputElementType: type,
  autocomplete = '',
  name,
  other_attributes,
}: ElementSelector): string[] {
  const filledIn = autocomplete.toLowerCase().split(/\s+/).at(-1)!;
  const mode = other_attributes?.find(({ id }) => id === 'inputmode')?.value;
  const known = [type, mode, name].map(code => kindOf(code?.toLowerCase() ?? '')).filter(isKind);
  return helps.includes(filledIn) ? known : [filledIn, ...known];
}

const isKind = (code: string): boolean => Object.hasOwn(kinds, code);

const kindOf = (said: string): string =>
  Object.entries(kinds).find(([kind, words]) => said === kind || words.test(said))?.[0] ?? said;
