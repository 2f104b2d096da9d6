import type { SelectorAttributeKey, SelectorPrototypeField } from './attribute-keys.ts';

/** One value of what a page showed when an element was recorded or found. */
export interface AppStateAttribute {
  attribute_id: string;
  value_type: 'string' | 'number';
  found_value?: string | number;
  /** Only for texts: whether the value was cut. */
  is_found_value_truncated?: boolean;
}

/** An attribute of an element that has no key of its own. */
export interface OtherAttribute {
  id: string;
  value: string;
  is_truncated: boolean;
}

/** The recorded attributes of a web element by which it is found again. */
export interface ElementSelector extends Partial<Record<SelectorAttributeKey, string>> {
  selector_type?: string;
  /** From the ancestor that the element was recorded under: "." and the remaining steps. */
  relative_xpath?: string;
  findable_ancestor_uuid?: string;
  /** The elements that repeat this one. */
  repeat_xpaths?: string[];
  app_state?: AppStateAttribute[];
  /** The shadow hosts around the element, innermost first: paths begin anew in each shadow root. */
  shadow_path?: string;
  /** What the page shows just before and just after the element. */
  text_before?: string;
  /** What stands with a field that has no name of its own; for people who read the step. */
  caption?: string;
  /** What people call it where it shows no words; for them, too, as the next ones. */
  spoken_name?: string;
  /** Which one it is of those that have the name together, such as the stars of a rating. */
  spoken_place?: string;
  /** What it is for them, if that is not what the page makes it of: "list", "right edge". */
  spoken_kind?: string;
  /** Whose it is: of which field an arrow, of which entry a cross. */
  spoken_owner?: string;
  /** What the row is called that it stands in. */
  spoken_row?: string;
  /** What its text is the value of, for a step that takes or compares it: "Status". */
  spoken_value?: string;
  text_after?: string;
  /** Which one it is of those that are called the same, how many are called alike, and how many have the same words: "3/12/14/12". */
  namesakes?: string;
  /** The attributes that no other element has with the same value, or none of the same name: "id ~href". */
  unique_attributes?: string;
  /** The classes of a part of a drawing: its class name is no text. */
  drawing_class?: string;
  /** What its makers call it and its icon, where it shows no words: "btn delete trash". */
  drawn_words?: string;
  /** What it is for, if it was the only one of that kind: "submit". */
  only_kind?: string;
  /** What the pointer has to be on for the element to show, one after the other. */
  shown_by?: ElementSelector[];
  /** The part of the page where nothing else had its name: "head". */
  own_area?: string;
  /** What else its form asks for, if it is one of the things that many forms ask for, and how many fields: "password 2". */
  own_form?: string;
  /** What its makers call it, or the box around it, where people have no name for it: ".cur-year", "#hired-on *". */
  own_mark?: string;
  /** What stands at the head of its column, if each row has several of its kind: "write". */
  own_column?: string;
  /** What it is called among the rows beside it, if it is one and says more: "kay garland". */
  own_name?: string;
  /** The headings that only it stood under, the nearest first: "default/basic buttons". */
  own_section?: string;
  /** What only it stood by of all that had its name, the nearest first: "head office/japan". */
  stands_by?: string;
  /** Which of how many rows it stood in, what that one was called, and what else only it said: "2/4 bob carter, oslo". */
  own_row?: string;
  /** Short marks of the names before it and after it, the nearest first: "k3f 1x2 ^/- 77a". */
  stood_between?: string;
  /** What its row said, what that is, and how many of the other rows said the same: "2: name 0 rocky; detail 1 dog". */
  row_linkage?: string;
  /** Codes of its row and of those around it that may be drawn anew with each load: "data-id tvpAlFiVXc k3_f9Qa0Zt". */
  row_codes?: string;
  /** What named the box around it where nothing else was called so, how that was made, and how far out: "k3f9 2: visa; 4242". */
  lone_row?: string;
  /** What its text is the value of: its column, its place in the row, its label, and the rows around it: "state > /td[3] >  > txu 4411". */
  value_of?: string;
  /** The same in or beside web components, read as if what they draw stood in the page. */
  value_in_page?: string;
  /** Short marks of the element and of those that it could be taken for: "k3f9a 1x2b3*4". */
  bystanders?: string;
  /** What the page said of its language: "en", or "und" for nothing. For people who miss the element on a page in another one. */
  page_language?: string;
  /** For a row that is told by its position: what its list is known by, and what the rows have in common. */
  row_of?: string;
  /** Where it stands in such a row, if that tells it, and not what it says: "./td[2]". */
  place_in_row?: string;
  other_attributes?: OtherAttribute[];
  /** The live node inside which the element is looked up; only while a find runs. */
  currentContextNode?: Node;
}

/** What a page reports of an element. Numbers and empty texts never reach a selector. */
export interface SelectorPrototype extends Partial<Record<SelectorPrototypeField, string | number | null>> {
  appState?: AppStateAttribute[];
  otherAttributes?: OtherAttribute[];
  /** Selectors that were already built for the element: its own, or its own and its ancestor's. */
  elementSelectors?: ElementSelector | ElementSelector[];
}

export interface EmailSelector {
  selector_type?: 'email';
  uuid?: string | undefined;
  from?: string;
  to_received?: string;
  subject?: string;
  body_text?: string;
}

export interface TabSelector {
  selector_type?: 'tab';
  title?: string;
  url?: string;
  uuid?: string;
  id?: string | number;
}

export interface CookieSelector {
  name?: string;
}

/** The attributes of an element of a mobile app, as its page source gives them. */
export type MobileElementAttributes = Record<string, unknown> & {
  xpath?: string;
  rect?: { x: number; y: number; width: number; height: number };
};

export interface MobileElementSelector {
  uuid?: string;
  /** In place of all else: what it looks like, in words by which the service finds it on the screen. */
  find_prompt?: string;
  android?: MobileElementAttributes;
  iOS?: MobileElementAttributes;
}

/** An alternative selector that the service has learned for a recorded element. */
export interface SelectorOverride {
  selector: ElementSelector;
  selector_variant_id?: string | null;
  accepted?: boolean | null;
  created_time?: number | null;
  journey_run_id?: string | null;
  step_run_id?: string | null;
}
