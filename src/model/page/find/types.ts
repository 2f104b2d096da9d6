import type {
  CookieSelector,
  ElementSelector,
  EmailSelector,
  MobileElementSelector,
  SelectorOverride,
  TabSelector,
} from '../selectors/types.ts';

export const PropertyComparator = { EQUALS: 'equals', CONTAINS: 'contains' } as const;
export type PropertyComparator = (typeof PropertyComparator)[keyof typeof PropertyComparator];

export const EmailSelectorComparator = { EQUALS: 'equals', CONTAINS: 'contains' } as const;
export type EmailSelectorComparator = (typeof EmailSelectorComparator)[keyof typeof EmailSelectorComparator];

export const ElementExpectation = { MISSING: 'missing', PRESENT: 'present' } as const;
export type ElementExpectation = (typeof ElementExpectation)[keyof typeof ElementExpectation];

/** How reliably a recorded selector finds its element again; unknown when no element was found. */
export const ConfidenceLevel = { LOW: 'low', MEDIUM: 'medium', HIGH: 'high', UNKNOWN: 'unknown' } as const;
export type ConfidenceLevel = (typeof ConfidenceLevel)[keyof typeof ConfidenceLevel];

export type CustomFindType = 'find_all' | 'find_first' | 'find_last' | 'find_any';
export type FindElementType = CustomFindType | 'find_one';

/** What the user requires of one attribute of the element. */
interface PropertyPreference {
  intended?: boolean;
  comparator?: PropertyComparator;
  value?: string;
}

/** Preferences by selector key, or by the id of one of the selector's other attributes. */
export type PropertyPreferences = Record<string, PropertyPreference>;

/** Which of several matches to take, counted from 1, from the first or from the last. */
export interface OrdinalPreference {
  position?: number;
  ascending?: boolean;
}

export interface EmailPreference {
  comparator: EmailSelectorComparator;
  value: string;
}

export interface EmailConfiguration {
  emailPreferences?: Record<string, EmailPreference[]>;
  externalEmailPreferences?: { lookbackTimeMs?: number };
}

export interface FindConfiguration extends EmailConfiguration {
  propertyPreferences?: PropertyPreferences;
  ordinalPreference?: OrdinalPreference;
}

/** The value that a variable had when an element was recorded that shows it. */
export interface ShownValue {
  /** As a reference: "{{@user.title}}". */
  variable: string;
  value: string;
}

export interface FindOptions {
  /** The element says something else as soon as these variables have other values. */
  shownValues?: ShownValue[];
  waitUntil?: {
    timeoutSeconds?: number;
    /** By the uuid of the target's or the ancestor's selector: the keys that must match before the wait ends. */
    properties?: Record<string, string[]>;
  };
  hints?: {
    elementExpectation?: ElementExpectation;
    /** By selector uuid: values that replace the selector's own before the find. */
    selectorSubstitutions?: Record<string, ElementSelector>;
  };
  autoHealOptions?: { isAutoHealAuthorized?: boolean };
  /** Written when the step is recorded. */
  trainingHints?: {
    selectorEvalMillis?: number;
    shadowParentsFindingConfidence?: ConfidenceLevel;
    confidenceLevel?: ConfidenceLevel;
    repeatedElementDetected?: ('target' | 'ancestor')[];
  };
  /** Nothing else that was recorded of the element counts. */
  onlyFindByXPath?: boolean;
}

/** An evaluation of the element's attributes that is handed in with a find. */
export interface FindEvaluation {
  attributeEvaluation?: { id: string; weight: number }[];
  candidatesTextEvaluation?: { attribute_id?: string; candidate_text_matches?: unknown };
  primaryTextAttributeId?: string;
}

/** How a recorded element is found again. */
export interface FindDescriptor {
  selector: ElementSelector;
  type?: string;
  /** The first one that is an ancestor of the target scopes the search. */
  auxiliaryDescriptors?: FindDescriptor[];
  findOptions?: FindOptions;
  configuration?: FindConfiguration;
  overrides?: SelectorOverride[];
  /** On a working copy that searches with an override: the descriptor's own selector. */
  originalSelector?: ElementSelector;
  selectorVariantId?: string;
  /** What the service has learned about the element; read by the find engine only. */
  // biome-ignore lint/suspicious/noExplicitAny: its type is the find engine's own
  findModel?: any;
  evaluation?: FindEvaluation;
  // biome-ignore lint/suspicious/noExplicitAny: so is that of the summaries
  findSummaries?: any[];
  /** The shadow hosts that enclose the element, outermost first. */
  shadowParents?: ElementSelector[];
  /** On a working copy: not the element to act on is looked for, but one around it. */
  isAncestor?: boolean;
}

export interface FindOneDescriptor extends FindDescriptor {
  type?: 'find_one';
}

/** The query that the user wrote; a `value` is evaluated in place of the query text. */
export interface PrimarySelectors {
  css_query?: string;
  xpath?: string;
  value?: string;
}

export interface CustomFindDescriptor {
  type: CustomFindType;
  primarySelectors: PrimarySelectors;
  /** The element that matched while training, or the pair of it and its ancestor. */
  foundElementSelectors?: ElementSelector | ElementSelector[];
  findOptions?: FindOptions;
}

export interface EmailFindDescriptor {
  type: 'email';
  emailSelector: EmailSelector;
  emailConfiguration?: EmailConfiguration;
}

export interface NormalizedFindEmailDescriptor {
  type: 'email';
  selector: EmailSelector;
  configuration?: EmailConfiguration;
}

export interface ViewportFindDescriptor {
  type: 'viewport';
}

interface TabFindDescriptor {
  type: 'find_tab';
  /** The session's first tab has the uuid "initial". */
  foundTabSelectors: TabSelector;
}

interface CookieFindDescriptor {
  type: 'cookie';
  cookieSelector: CookieSelector;
}

interface LocationFindDescriptor {
  type: 'location';
  url?: string;
}

/** The find of a trainer's mobile step. */
export interface MobileFindSpecification {
  type?: FindElementType;
  selector: MobileElementSelector;
  findOptions?: FindOptions;
}

/** The find of a trainer step; the kinds are told apart by their fields. */
export type StepFindDescriptor =
  | FindOneDescriptor
  | CustomFindDescriptor
  | EmailFindDescriptor
  | ViewportFindDescriptor
  | TabFindDescriptor
  | CookieFindDescriptor
  | LocationFindDescriptor
  | MobileFindSpecification;

/** The find of a script step. */
// biome-ignore lint/suspicious/noExplicitAny: the kind of find says what its target is
export interface FindElementDescriptor<Target = any> {
  findType: string;
  findTarget: Target;
  findOptions?: FindOptions;
}

export interface MobileFindElementDescriptor
  extends FindElementDescriptor<{ selector: MobileElementSelector; findOptions?: FindOptions }> {
  webView?: WebViewFind;
}

export interface MobileFindCustomDescriptor extends FindElementDescriptor<{ xpath: string }> {
  foundElementSelectors: MobileElementSelector | MobileElementSelector[];
}

export interface WebViewFind {
  /** The web element inside the web view. */
  descriptor: FindElementDescriptor<FindDescriptor>;
  title?: string;
  url?: string;
}

export interface WebViewFindElementDescriptor extends MobileFindElementDescriptor {
  webView: WebViewFind;
}

export type MobileFindDescriptor = MobileFindElementDescriptor | MobileFindCustomDescriptor;

/** Names one element attribute for those who match and locate by it. */
export interface AttributeDetails {
  attributeCanonicalId: string;
  selectorKey?: string;
  attributeName?: string;
}
