/** A guide as the service has it: texts and places, no code. */
export interface GuideRecord {
  id: string;
  steps: GuideStep[];
}

export interface GuideStep {
  id: string;
  /** The trainer window, or the page under test. */
  place: GuidePlace;
  /** The path of the page that has the anchor. */
  page?: string;
  /** The CSS selector of what the step is about. */
  anchor: string;
  /** The step that opens the form in which this one is done. Whoever leaves the form goes back there. */
  openedBy?: string;
  /** Selectors of what has to be seen before, one after the other. */
  after?: string[];
  title: Translated;
  text: Translated;
  /** The person goes on by the button of the bubble, by a click on the anchor, or by filling it in. */
  advance: 'next' | 'click' | 'typed';
  /** As many characters have to be typed. */
  least?: number;
}

export type GuidePlace = 'trainer' | 'page';
export type GuideLanguage = 'en' | 'ja';
type Translated = Record<GuideLanguage, string>;
