import {
  type CookieSelector,
  escapeZerezuzezoString,
  IdentityPrototypeSelectorStore,
  inEnglish,
  named,
  type Phrase,
  say,
  type TabSelector,
} from '../../model/page/index.ts';
import { writeEntries } from './selector-text.ts';

/** Stands in place of a selector, and as the uuid, for the tab in which a training session starts. */
export const STARTING_TAB_SELECTOR = 'initial';

export class TabSelectors extends IdentityPrototypeSelectorStore<TabSelector> {
  override buildSelector(tab: TabSelector): TabSelector {
    const { title, url, uuid, id } = tab;
    return {
      selector_type: 'tab',
      ...(title && { title }),
      ...(url && { url }),
      ...(uuid && { uuid }),
      ...(id && { id }),
    };
  }

  override matchingSelector(a: TabSelector, b: TabSelector): boolean {
    return a.title === b.title && a.url === b.url && a.id === b.id;
  }
}

/** Also marks the given record as a tab selector: stores hand their selectors out without the mark. */
export function buildTabSelectorString(tab: TabSelector | typeof STARTING_TAB_SELECTOR): string {
  if (tab === STARTING_TAB_SELECTOR) return `"${STARTING_TAB_SELECTOR}"`;
  tab.selector_type = 'tab';
  return writeEntries(
    Object.entries(tab)
      .filter(([key]) => key !== 'id')
      .map(([key, value]) => `${key}: "${escapeZerezuzezoString(value)}"`),
  );
}

export function buildCookieSelectorString(cookie: CookieSelector): string {
  return writeEntries(
    Object.entries(cookie)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([key, value]) => `${key}: "${escapeZerezuzezoString(value)}"`),
  );
}

export const humanizeTabSelector = (tab: TabSelector): string => inEnglish(tabPhrase(tab));

export function tabPhrase({ title, url }: TabSelector): Phrase {
  if (title) return say`the tab ${named(title)}`;
  return url ? say`the tab with URL ${named(url)}` : say`a different tab`;
}

export const humanizeCookieSelector = (cookie: CookieSelector): string => inEnglish(cookiePhrase(cookie));

export const cookiePhrase = ({ name }: CookieSelector): Phrase =>
  name ? say`the cookie with name ${named(name)}` : say`a cookie`;
