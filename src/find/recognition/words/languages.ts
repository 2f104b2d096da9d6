import { membersOf } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';

/** Without its country: "en". Nothing where the page does not say. */
export function languageOf(element: Element): string | undefined {
  const { documentElement } = membersOf(element).ownerDocument!;
  return membersOf(documentElement).getAttribute('lang')?.trim().toLowerCase().split(/[-_]/)[0] || undefined;
}

/** Names are other words there, so what is known by its name alone is missed. */
export function isInOtherLanguage({ page_language: then }: ElementSelector, page: Element): boolean {
  const now = languageOf(page);
  return then !== undefined && now !== undefined && then !== now;
}
