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
  ['from', ' sent from ', ','],
  ['to_received', ' received at ', ','],
  ['subject', ' with the exact subject of ', ','],
  ['body_text', ' with the body text of ', ''],
] as const;

export function humanizeEmailSelector(selector: EmailSelector): string {
  const details = phrases.map(([field, phrase, end]) =>
    selector[field] ? `${phrase}"${formatText(selector[field])}"${end}` : '',
  );
  return `the email${details.join('')}`.replace(/,$/, '');
}
