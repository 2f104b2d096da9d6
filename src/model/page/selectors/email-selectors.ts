import { formatText } from '../text/display-text.ts';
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

const phrases = [
  ['from', ' sent from ', ' sent from an address containing ', ','],
  ['to_received', ' received at ', ' received at an address containing ', ','],
  ['subject', ' with the exact subject of ', ' with a subject containing ', ','],
  ['body_text', ' with the body text of ', ' with a body text containing ', ''],
] as const;

/** By attribute: words that the mail has to contain there. */
type ContainedWords = Record<string, readonly { value: string }[]>;

export function humanizeEmailSelector(selector: EmailSelector, contained: ContainedWords = {}): string {
  const details = phrases.flatMap(([field, isExactly, contains, end]) => [
    selector[field] ? `${isExactly}"${formatText(selector[field])}"${end}` : '',
    ...(contained[field] ?? []).map(({ value }) => `${contains}"${formatText(value)}"${end}`),
  ]);
  return `the email${details.join('')}`.replace(/,$/, '');
}
