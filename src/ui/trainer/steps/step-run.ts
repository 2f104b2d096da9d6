import { besidePhrase, healedPhrase, type OtherName } from '../../../find/selectors/index.ts';
import {
  type ElementSelector,
  isMobileElementSelector,
  type MobileElementSelector,
  type Phrase,
  withoutArticle,
} from '../../../model/page/index.ts';
import { mobileElementPhrase } from '../../../model/steps/mobile-find-phrase.ts';
import { type ReplayResponse, StepStatus } from '../../../trainer/store/replay-response.ts';

/** How a step went when it ran last. */
export interface StepRun {
  outcome: 'passed' | 'healed' | 'failed' | 'unmet' | 'skipped';
  /** Why it failed, or what has changed. */
  message?: string | undefined;
  /** In one line, without what the step's sentence says already. */
  reason?: Phrase | string | undefined;
  /** What it has found out, though it has passed. */
  remark?: Phrase | undefined;
  /** What a healed step has taken for its element. */
  found?: Phrase | undefined;
  /** Of a step that a loop repeats, once it has failed in one of its rounds. */
  rounds?: Rounds | undefined;
}

interface Rounds {
  failed: number;
  count: number;
}

type AnySelector = ElementSelector | MobileElementSelector;

/** What a found element is called: `"Save" button`. */
function phraseOf(selector: AnySelector, otherName?: OtherName): Phrase {
  if (!isMobileElementSelector(selector)) return healedPhrase(selector, otherName);
  const element = mobileElementPhrase({ findType: 'find_one', findTarget: { selector } });
  return besidePhrase(withoutArticle(element), otherName);
}

export function toStepRun(response: ReplayResponse, before?: StepRun): StepRun {
  const {
    level,
    message,
    said = message,
    assertResult,
    isConditional,
    isConditionalFailure,
    logInfo,
  } = response;
  if (level === 'error') {
    const outcome = isConditional && !isConditionalFailure ? 'unmet' : 'failed';
    return { outcome, message, reason: assertResult?.because ?? assertResult?.shortReason ?? said };
  }
  if (before) return { ...before, remark: response.remark };
  if (response.status === StepStatus.Skipped) return { outcome: 'skipped', reason: said };
  const { remark } = response;
  const { healedSelector, otherName } = (response.find ?? {}) as {
    healedSelector?: AnySelector;
    otherName?: OtherName;
  };
  return healedSelector
    ? { outcome: 'healed', message: logInfo, found: phraseOf(healedSelector, otherName), remark }
    : { outcome: 'passed', remark };
}

/** A round that goes well does not undo one that has failed. */
export function sumUp(runs: readonly StepRun[]): StepRun | undefined {
  if (runs.length < 2) return runs[0];
  const failed = runs.filter(({ outcome }) => outcome === 'failed');
  return { ...(failed.at(-1) ?? runs.at(-1)!), rounds: { failed: failed.length, count: runs.length } };
}
