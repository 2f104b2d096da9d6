import { normalizeText } from '../text/display-text.ts';
import { inEnglish, type Phrase, phraseOf, quoted, say, withEscapes } from '../text/phrase.ts';
import { escapeZerezuzezoString } from '../text/script-text.ts';
import { IdentityPrototypeSelectorStore } from './selector-store.ts';
import type { EmailSelector } from './types.ts';

/** Stands in for the sender until one is known. */
export const EXAMPLE_SENDER_ADDRESS = 'sender@example.com';

const identifyingFields = ['to_received', 'from', 'subject', 'body_text'] as const;

export class EmailSelectors extends IdentityPrototypeSelectorStore<EmailSelector> {
  override buildSelector(prototype: Partial<EmailSelector>): EmailSelector {
    const selector: EmailSelector = {
      selector_type: 'email',
      from: EXAMPLE_SENDER_ADDRESS,
      uuid: prototype.uuid,
    };
    for (const field of identifyingFields) {
      if (prototype[field]) selector[field] = prototype[field];
    }
    return selector;
  }

  override matchingSelector(a: EmailSelector, b: EmailSelector): boolean {
    return identifyingFields.every(field => a[field] === b[field]);
  }
}

const typeEntry = 'selector_type: "email"';

export function buildEmailSelectorString(selector: EmailSelector): string {
  const entries = Object.entries(selector).map(
    ([field, value]) => `${field}: "${escapeZerezuzezoString(value)}"`,
  );
  if (!entries.includes(typeEntry)) entries.push(typeEntry);
  return `{${entries.sort().join(', ')}}`;
}

const details = [
  ['from', 'sent from', 'sent from an address containing'],
  ['to_received', 'received at', 'received at an address containing'],
  ['subject', 'with the exact subject of', 'with a subject containing'],
  ['body_text', 'with the body text of', 'with a body text containing'],
] as const;

/** By attribute: words that the mail has to contain there. */
type ContainedWords = Record<string, readonly { value: string }[]>;

export const humanizeEmailSelector = (selector: EmailSelector, contained?: ContainedWords): string =>
  inEnglish(emailPhrase(selector, contained));

export function emailPhrase(selector: EmailSelector, contained: ContainedWords = {}): Phrase {
  let email = say`email`;
  let isBehindOther = false;
  for (const [field, isExactly, contains] of details) {
    const exact = selector[field] ? [[isExactly, selector[field]] as const] : [];
    const words = (contained[field] ?? []).map(({ value }) => [contains, value] as const);
    for (const [relation, text] of [...exact, ...words]) {
      const thing = isBehindOther ? say`${email},` : email;
      email = phraseOf(`{} ${relation} {}`, thing, withEscapes(quoted(normalizeText(text))));
      isBehindOther = field !== 'body_text';
    }
  }
  return say`the ${email}`;
}
