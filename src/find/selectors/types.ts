import type { ElementSelector, MobileElementSelector, SelectorPrototype } from '../../model/page/index.ts';

/** The selector of a found element, or its selector and that of the ancestor it was found under. */
export type FoundElementSelectors = ElementSelector | ElementSelector[];

/** What selector stores take: an element as the page read it, or the selector of a mobile element. */
export type ElementSelectorInput = SelectorPrototype | MobileElementSelector;

/** What descriptions read of a JavaScript snippet. */
export interface NamedSnippet {
  name?: string;
}

/** What stood beside an element when it was recorded, and what stands there now. */
export interface OtherName {
  before: string;
  now: string;
}
