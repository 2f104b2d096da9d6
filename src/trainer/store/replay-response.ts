import { type ElementSelector, inEnglish, type Phrase } from '../../model/page/index.ts';
import type { StoreAction } from './action.ts';
import type { LogLine } from './slices/output.ts';

export enum StepStatus {
  Passed = 'Passed',
  Failed = 'Failed',
  Skipped = 'Skipped',
  Pending = 'Pending',
  NestedSkipped = 'NestedSkipped',
  NotImplemented = 'NotImplemented',
}

/** How the last step or operation went: tells the user, and tells the replay whether to stop. Empty: nothing to show. */
export interface ReplayResponse<Data = Record<string, unknown>> {
  level?: 'success' | 'warning' | 'error';
  message?: string;
  /** The message in parts, from which every language draws it; without a message, what was done. */
  said?: Phrase;
  debugMessage?: string;
  /** A page of the web application that the message is about. */
  appLink?: string;
  /** The message is for whoever has a form open, and means nothing later. */
  isAboutForm?: boolean;
  /** The response belongs to a step that is a condition. */
  isConditional?: boolean;
  /** A condition's error that stops the run all the same. */
  isConditionalFailure?: boolean;
  /** The response belongs to the step before: what came of that one has only now come to light. */
  isOfStepBefore?: boolean;
  /** The step itself says what can't be done, on whatever page. */
  needsEditing?: boolean;
  /** A pause did not wait for the step, which goes on by itself: nobody knows yet how it ends. */
  isUnderWay?: boolean;
  /** The step has failed, and the test goes on all the same. */
  onFailure?: string;
  /** Dispatched before the response is stored. */
  event?: StoreAction;
  status?: StepStatus | string;
  success?: boolean;
  logInfo?: string;
  /** What has to be said beside the tick of a step that has passed. */
  remark?: Phrase;
  /** What the element of a step of an earlier version is known by now. */
  learned?: ElementSelector;
  assertResult?: { success: boolean; shortReason?: string; because?: Phrase };
  data?: Data;
  /** What the output of the session says of the step: without it, what was done; null, nothing. */
  sessionLine?: LogLine | null;
  [more: string]: unknown;
}

/** A message for the user: in English for logs, and in parts for windows. */
export const told = (said: Phrase) => ({ message: inEnglish(said), said });
