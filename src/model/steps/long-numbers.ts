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
