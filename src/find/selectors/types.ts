import type { ElementSelector, MobileElementSelector, SelectorPrototype } from '../../model/page/index.ts';

/** The selector of a found element, or its selector and that of the ancestor it was found under. */
export type FoundElementSelectors = ElementSelector | ElementSelector[];

/** What the recorder hands to the store: an element as the page read it, and the selectors chosen for it. */
export type ElementSelectorInput =
  (Partial<SelectorPrototype> & { elementSelectors?: FoundElementSelectors }) | MobileElementSelector;

export interface TabSelector {
  uuid?: string;
  selector_type?: string;
  title?: string;
  url?: string;
  /** Names the live tab; never written into a script. */
  id?: string;
}

export interface CookieSelector {
  name?: string;
  [key: string]: unknown;
}

/** What descriptions read of a JavaScript snippet. */
export interface NamedSnippet {
  name?: string;
}
