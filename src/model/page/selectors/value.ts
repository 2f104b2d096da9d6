import { textOf } from '../variables/value-functions.ts';
import { isMobileElementSelector } from './guards.ts';
import type { ElementSelector, MobileElementSelector } from './types.ts';

/** One attribute of a web or mobile selector as text. */
export function getValueFromSelector(
  selector: ElementSelector | MobileElementSelector | null | undefined,
  key: string,
): string | undefined {
  if (isMobileElementSelector(selector)) {
    const value = selector.android?.[key] ?? selector.iOS?.[key];
    return value == null ? undefined : textOf(value);
  }
  const value = (selector as Record<string, unknown> | null | undefined)?.[key];
  return typeof value === 'string' && value ? value : undefined;
}
