import { PATTERN_REGEXP } from '../../model/page/index.ts';
import { generatePatternPreview } from '../../model/page/template/index.ts';

/**
 * The values with random texts, dates and fake data in the place of what asks for them, as browser tests have them.
 * References to variables are left to the requests, which know them without "@". What `drawn` holds from before stays.
 */
export function withMadeUpTexts(
  values: Record<string, string>,
  drawn = new Map<string, string>(),
): Record<string, string> {
  const madeUp = (text: string): string =>
    text.replace(PATTERN_REGEXP, (expression: string, inner: string) =>
      Object.hasOwn(values, inner) ? expression : generatePatternPreview(expression, {}, plainReference),
    );
  return Object.fromEntries(
    Object.entries(values).map(([name, value]) => {
      // A number that the service has kept as one is no text to look into.
      if (typeof value !== 'string' || !value.includes('{{')) return [name, value];
      const key = `${name}=${value}`;
      const text = drawn.get(key) ?? madeUp(value);
      drawn.set(key, text);
      return [name, text];
    }),
  );
}

const plainReference = (expression: string): string => expression.replace(/^\{\{@/, '{{');
