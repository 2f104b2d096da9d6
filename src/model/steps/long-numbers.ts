/**
 * For `JSON.parse`: a number that would be rounded, as long ids are, becomes the text that stands there. API tests take
 * this function's own text along to where their scripts run: it uses nothing from outside of it.
 */
export function keepLongNumbers(_key: string, value: unknown, context?: { source?: string }): unknown {
  const { source = '' } = context ?? {};
  const isRounded =
    typeof value === 'number' && String(value) !== source && /\d{16}/.test(source.replace('.', ''));
  return isRounded ? source : value;
}

/** JSON with its long numbers kept. Looking at each value takes many times as long as the rest, and few texts need it. */
export const parseAnswer = (json: string): unknown =>
  /[\d.]{16}/.test(json) ? JSON.parse(json, keepLongNumbers) : JSON.parse(json);

/**
 * The body of an answer, the same however the server has laid it out. What calls itself JSON and is none is still a text
 * that can be looked at. Threads take its text along: it uses nothing from outside of it.
 */
export function readBody(
  text: string,
  isJson: boolean,
  keep: typeof keepLongNumbers,
): { json?: unknown; body?: string } {
  const hasLongNumbers = isJson && /[\d.]{16}/.test(text);
  let json: unknown;
  try {
    if (isJson) json = hasLongNumbers ? JSON.parse(text, keep) : JSON.parse(text);
  } catch {
    // What can't be read as JSON stays a text.
  }
  const asWritten = (key: string, value: unknown, context: { source?: string }) => {
    const kept = keep(key, value, context);
    return kept === value ? value : JSON.rawJSON(String(kept));
  };
  const body = json ? JSON.stringify(hasLongNumbers ? JSON.parse(text, asWritten) : json) : text;
  return { ...(json !== undefined && { json }), ...(body && { body }) };
}
