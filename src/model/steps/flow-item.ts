import type {
  ConfidenceLevel,
  ElementSelector,
  FindOptions,
  PressPlace,
  SelectorPrototype,
  SnippetParameterOverride,
} from '../page/index.ts';
import type { Snippet } from './snippets.ts';
import type { StepType } from './step-type.ts';
import type { StepAnnotations, StepOptions } from './trainer-step.ts';
import type { StepVariable } from './variable-lookup.ts';

/** The assertion that a form builds. */
interface FlowItemAssertion {
  type?: string;
  target?: string;
  caseInsensitive?: boolean;
  onFailure?: string;
  elementScreenshot?: boolean;
  extractionType?: string;
  wrapInConditional?: boolean;
  wrapInConditionalType?: string;
  userPrompt?: string;
  metaPrompt?: string;
  criteria?: string[];
}

// biome-ignore lint/suspicious/noExplicitAny: finds of pages and of apps share no field; their guards tell them apart
export type AnyFind = any;

/** Where in the test browser something happened. */
export interface EventContext {
  frameId: string | number;
  tabId: string | number | null;
  windowId?: string | number | null;
}

/**
 * What becomes a step: an event that a page or the browser reported, or what a step form saved. Each producer
 * sets the fields that its step needs; those of one kind alone are read by that kind's module.
 */
export interface FlowItem {
  action?: string;
  /** Chooses who translates the item. */
  listener?: string;
  /** Set when the item is an existing step that the user edited. */
  stepType?: StepType;
  sourceEventTimeStamp?: number;
  elementSelectors?: ElementSelector | ElementSelector[];
  selectorPrototype?: SelectorPrototype;
  selector?: ElementSelector;
  findDescriptor?: AnyFind;
  findOptions?: FindOptions;
  /** Of a page that is visited, or of the one where the item came to be. */
  url?: string;
  /** The identifier of the tab that the step opens. */
  tabUuid?: string;
  /** Where in the element the mouse was pressed. */
  place?: PressPlace;
  contextInfo?: EventContext | undefined;
  /** The `id` attribute of the element. */
  elementId?: string;
  /** Set with `vornStep` when the item is a step of a mobile test already. */
  stepName?: string;
  vornStep?: object;
  /** Outermost first. */
  shadowParents?: ElementSelector[];
  shadowParentsFindingConfidence?: ConfidenceLevel;
  selectorSearchResult?: { skipped?: boolean; timeTakenMillis?: number } | undefined;
  options?: StepOptions;
  annotations?: StepAnnotations;
  assertion?: FlowItemAssertion;
  variable?: StepVariable;
  snippet?: Snippet;
  parameterOverrides?: SnippetParameterOverride[];
  [field: string]: unknown;
}

/** An item with the fields that only one kind of step reads. */
export type ItemWith<Fields> = FlowItem & Fields;

/** By this an item is recognised again in the step that it became. */
export function maybeGetSourceEventIdentifier(item: FlowItem): string | undefined {
  return item.listener && item.sourceEventTimeStamp
    ? `${item.listener}-${item.sourceEventTimeStamp}`
    : undefined;
}
