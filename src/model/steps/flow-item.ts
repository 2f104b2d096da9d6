import type {
  ConfidenceLevel,
  ElementSelector,
  FindOptions,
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
  findDescriptor?: any;
  findOptions?: FindOptions;
  /** Outermost first. */
  shadowParents?: ElementSelector[];
  shadowParentsFindingConfidence?: ConfidenceLevel;
  selectorSearchResult?: { skipped?: boolean; [field: string]: unknown };
  options?: StepOptions;
  annotations?: StepAnnotations;
  assertion?: FlowItemAssertion;
  variable?: StepVariable & Record<string, any>;
  snippet?: Snippet;
  parameterOverrides?: SnippetParameterOverride[];
  [field: string]: any;
}

/** By this an item is recognised again in the step that it became. */
export function maybeGetSourceEventIdentifier(item: FlowItem): string | undefined {
  return item.listener && item.sourceEventTimeStamp
    ? `${item.listener}-${item.sourceEventTimeStamp}`
    : undefined;
}
