import { PATTERN_REGEXP, QUOTED_BRACES } from '../text/template-patterns.ts';
import { isTemplateExpression } from './evaluate.ts';

/**
 * The template that gives exactly this text. What a page, a mail or a server says is written into steps by it: else the
 * test would answer `{{@app.credentials.password}}` with the password.
 */
export function literalText(text: string): string {
  const hasMeaning =
    text.includes('{{@') ||
    [...text.matchAll(PATTERN_REGEXP)].some(([, inner]) => isTemplateExpression(inner!));
  return hasMeaning ? text.replaceAll('{{', QUOTED_BRACES) : text;
}

/** The same for an address, which leads to the same page and stays one. */
export const literalAddress = (url: string): string =>
  url.replaceAll('{{', '%7B%7B').replaceAll('}}', '%7D%7D');
