/** The attributes of a received e-mail that an e-mail selector may name. */
export const EMAIL_SELECTOR_ATTRIBUTES = ['from', 'subject', 'body_text', 'to_received'] as const;

/** An e-mail as the service keeps it. */
export interface ReceivedEmail {
  input_properties?: { [attribute: string]: string | number };
  input_artifacts?: { body_html_uri?: string; body_text_uri?: string };
}

export function normalizeEmailAttributes(email: ReceivedEmail): Record<string, unknown> {
  return pickAttributes(email, true, []);
}

/** What an e-mail selector is built from. Mail is found by its recipient only when asked for. */
export function buildEmailSelectorPrototype(
  email: ReceivedEmail,
  includeRecipient = false,
  excludedKeys: readonly string[] = [],
): Record<string, unknown> {
  return { selector_type: 'email', ...pickAttributes(email, includeRecipient, excludedKeys) };
}

export function getEmailUrl({ input_artifacts }: ReceivedEmail): string | undefined {
  return input_artifacts?.body_html_uri || input_artifacts?.body_text_uri;
}

function pickAttributes(email: ReceivedEmail, includeRecipient: boolean, excluded: readonly string[]) {
  const offered: readonly string[] = EMAIL_SELECTOR_ATTRIBUTES;
  return Object.fromEntries(
    Object.entries(email.input_properties ?? {}).filter(
      ([key]) =>
        offered.includes(key) && !excluded.includes(key) && (includeRecipient || key !== 'to_received'),
    ),
  );
}
