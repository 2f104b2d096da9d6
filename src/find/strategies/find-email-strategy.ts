/*
 * Decides which received e-mail a step refers to, by plain comparison of properties. matchAll
 * walks the list from its end and stops at the first e-mail that passes both the selector fields
 * and the configured preferences. Both checks flatten the e-mail with propertiesOf, drop the keys
 * that are never compared, and ask every remaining key to hold. The methods reach each other
 * through this, so they have to be called on the object.
 */
import {
  type EmailConfiguration,
  type EmailPreference,
  EmailSelectorComparator,
  type NormalizedFindEmailDescriptor,
} from '../../model/page/index.ts';

/** An e-mail as the service hands it out. */
export interface ReceivedEmail {
  input_properties?: Record<string, string | number>;
}

type EmailProperties = Record<string, string | undefined>;

/** The address of the recipient changes from run to run, and uuids name selectors, not e-mails. */
const keysNeverCompared = ['to_received', 'uuid'];
const isCompared = ([key]: [string, unknown]) => !keysNeverCompared.includes(key);

/**
 * The default lets a selector's own selector_type field be compared like any other;
 * input_properties is spread later and wins if it carries the same key.
 */
const propertiesOf = (email: ReceivedEmail): EmailProperties => ({
  selector_type: 'email',
  ...email.input_properties,
});

/** Picks the e-mail that a step means. It neither fetches nor waits. */
export const FindEmailStrategy = {
  /** The last one that matches. */
  matchAll<Email extends ReceivedEmail>(
    { selector, configuration }: NormalizedFindEmailDescriptor,
    emails: readonly Email[],
  ): Email | undefined {
    return emails.findLast(
      email => this.matchSelector(email, selector) && this.matchConfiguration(email, configuration),
    );
  },

  matchSelector(email: ReceivedEmail, selector: NormalizedFindEmailDescriptor['selector']): boolean {
    const properties = propertiesOf(email);
    return Object.entries(selector)
      .filter(isCompared)
      .every(([key, value]) => this.matchSelectorProperty(properties, key, value));
  },

  matchSelectorProperty(properties: EmailProperties, key: string, value: unknown): boolean {
    // Strict equality: case counts, and a selector field set to undefined matches only an e-mail
    // that has no value for it.
    return properties[key] === value;
  },

  matchConfiguration(email: ReceivedEmail, configuration?: EmailConfiguration): boolean {
    return this.matchEmailPreferences(configuration?.emailPreferences, email);
  },

  matchEmailPreferences(
    preferences: EmailConfiguration['emailPreferences'] | undefined,
    email: ReceivedEmail,
  ): boolean {
    const properties = propertiesOf(email);
    // Without preferences there are no entries, and every on an empty list is true, so the e-mail
    // passes.
    return Object.entries(preferences ?? {})
      .filter(isCompared)
      .every(([key, comparisons]) => this.matchEmailPreferenceProperties(comparisons, properties, key));
  },

  matchEmailPreferenceProperties(
    comparisons: readonly EmailPreference[],
    properties: EmailProperties,
    key: string,
  ): boolean {
    const found = properties[key];
    return comparisons.every(({ comparator, value }) => {
      if (comparator === EmailSelectorComparator.EQUALS) return found === value;
      // A property the e-mail lacks contains nothing, and a comparator other than these two lets
      // no e-mail pass.
      return comparator === EmailSelectorComparator.CONTAINS && (found?.includes(value) ?? false);
    });
  },
};
