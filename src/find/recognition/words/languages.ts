import { membersOf } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';

/** Where a page does not say it. */
const undetermined = 'und';

/** Without its country: "en". */
export function languageOf(element: Element): string {
  const { documentElement } = membersOf(element).ownerDocument!;
  return (
    membersOf(documentElement).getAttribute('lang')?.trim().toLowerCase().split(/[-_]/)[0] || undetermined
  );
}

/** Names are other words there, so what is known by its name alone is missed. */
export function isInOtherLanguage({ page_language: then }: ElementSelector, page: Element): boolean {
  const languages = [then ?? undetermined, languageOf(page)];
  return !languages.includes(undetermined) && languages[0] !== languages[1];
}
