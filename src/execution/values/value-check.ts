import {
  type CookieSelector,
  capitalized,
  type FindElementDescriptor,
  HIDDEN_VALUE,
  normalizeText,
  type Phrase,
  phraseOf,
  quoted,
  say,
  shownVariableName,
  stringify,
  truncateText,
  withoutArticle,
} from '../../model/page/index.ts';
import {
  getAssertionHumanizedText,
  isPresence,
  normalizeLocationAttributes,
} from '../../model/steps/index.ts';
import {
  type ComparisonCondition,
  type ConditionDescriptor,
  ConditionType,
  type ExtractDescriptor,
  isAIPromptCondition,
  isGetCurrentLocationDescriptor,
  isGetVariableDescriptor,
  isGetViewportDescriptor,
  type Mismatch,
  type ValueCheckDescriptor,
} from '../../model/steps/script/index.ts';
import {
  absenceMs,
  countElements,
  type FindWish,
  phraseOf as phraseOfFind,
  phraseOfSelector,
} from '../finding/finding.ts';
import type { ValueSource } from '../page-host/contract.ts';
import type { Session } from '../session.ts';
import { StepFailure, Undecided } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import { compareInTime } from './compare-in-time.ts';
import { findCookie, readCookie } from './cookies.ts';
import { findEmail } from './emails.ts';
import { takePicture } from './picture.ts';
import { judgeByPrompt } from './prompt-check.ts';
import { mentionsSecret, resolveValue } from './values.ts';

export interface Verdict {
  holds: boolean;
  /** What is the case, in one sentence. */
  because: Phrase;
}

export interface FoundValue {
  /** What the value is of: the text of the "Total" element. */
  subject: Phrase;
  value: unknown;
  isSecret?: boolean | undefined;
  /** Of an element of the page. */
  kind?: ValueSource['kind'];
}

export interface CheckPatience {
  /** Until the check holds. */
  holdMs: number;
  /** Until its element is there. */
  findMs?: number;
}

/** Judges again and again until the check holds or the time is over: pages take their time to show what they mean. */
export function check(
  descriptor: ValueCheckDescriptor,
  run: StepRun,
  patience: CheckPatience,
): Promise<Verdict> {
  // A model that is asked often enough agrees at some time.
  const holdMs = isAIPromptCondition(descriptor.conditionDescriptor) ? 0 : patience.holdMs;
  return run.until(
    () => judge(descriptor, run, patience.findMs),
    ({ holds }) => holds,
    holdMs,
  );
}

async function judge(
  check: ValueCheckDescriptor,
  run: StepRun,
  findMs: number | undefined,
): Promise<Verdict> {
  const { conditionDescriptor: condition } = check;
  if (isAIPromptCondition(condition))
    return judgeByPrompt(run.session, condition, () => takePicture(check.find, run, findMs));
  if (condition.conditionType === ConditionType.Presence) {
    if (!isPresence(condition.presenceType))
      throw new Undecided(
        say`vorn does not know how to check that something is ${quoted(condition.presenceType)}.`,
      );
    return judgePresence(check.find as FindElementDescriptor, condition.presenceType, run, findMs);
  }
  return judgeValue(await takeValue(check, run, findMs), condition, run.session.variables);
}

async function judgePresence(
  find: FindElementDescriptor,
  wanted: 'present' | 'not_present',
  run: StepRun,
  findMs: number | undefined,
): Promise<Verdict> {
  let phrase = phraseOfFind(find);
  const isWantedAbsent = wanted === 'not_present';
  const isFound = async (sought: FindElementDescriptor, limits?: FindWish): Promise<boolean> => {
    const finding = await run.look(sought, { ...limits, read: { kind: 'seen', name: 'visible' } });
    if (!('target' in finding)) return false;
    const { now, read, find: found } = finding.target;
    if (read?.value === 'false' && sought.findTarget.selector?.visible === 'true') return false;
    if (now?.saysElse) {
      // Known by its id, a message may say the opposite by now.
      phrase = phraseOfSelector(now.selector);
      found.healedSelector = now.selector;
    }
    return true;
  };
  const isThere = async (): Promise<boolean> => {
    if (find.findType === 'find_cookie') return (await findCookie(run, find.findTarget)) !== undefined;
    if (find.findType === 'find_email') return (await findEmail(run, find.findTarget, 0)) !== undefined;
    const { waitUntil, autoHealOptions } = find.findOptions ?? {};
    const { timeoutSeconds, ...awaited } = waitUntil ?? {};
    // Left to itself, the find goes on for a while after this time.
    const bounded = {
      ...find,
      findOptions: { ...find.findOptions, ...(waitUntil && { waitUntil: awaited }) },
    };
    if (isWantedAbsent) return isFound(bounded, { expectMissing: true, patienceMs: absenceMs });
    // Whoever asks whether an element is there, or waits for it, means that one and nothing that resembles it.
    if (findMs !== undefined) return isFound(find, { expectMissing: true, patienceMs: findMs });
    if (!waitUntil || autoHealOptions?.isAutoHealAuthorized) return isFound(find);
    if (!timeoutSeconds) return isFound(find, { expectMissing: true });
    return isFound(bounded, { expectMissing: true, patienceMs: timeoutSeconds * 1000 });
  };
  const there = await isThere();
  return { holds: there !== isWantedAbsent, because: tellPresence(phrase, there) };
}

export const tellPresence = (phrase: Phrase, isThere: boolean): Phrase =>
  isThere ? say`${capitalized(phrase)} is there` : say`${capitalized(phrase)} is not there`;

async function takeValue(
  { find, extractDescriptor, countDescriptor }: ValueCheckDescriptor,
  run: StepRun,
  findMs: number | undefined,
): Promise<FoundValue> {
  const { variables } = run.session;
  if (isGetVariableDescriptor(find)) {
    const { variable } = find;
    const isSecret = mentionsSecret(variable, variables);
    return {
      subject: say`the variable ${quoted(shownVariableName(variable.name))}`,
      value: resolveValue(variable, variables),
      isSecret,
    };
  }
  if (isGetCurrentLocationDescriptor(find)) {
    const attribute = extractDescriptor?.attribute ?? 'href';
    const parts = normalizeLocationAttributes(new URL(run.frame.page().url()));
    if (!(attribute in parts)) throw new Undecided(say`The address of a page has no ${quoted(attribute)}.`);
    const subject =
      attribute === 'href' ? say`the address of the page` : say`the ${attribute} of the page's address`;
    return { subject, value: parts[attribute] };
  }
  if (isGetViewportDescriptor(find)) throw new StepFailure(say`The page as a whole has no value to compare.`);
  const element = find as FindElementDescriptor;
  if (countDescriptor) {
    return { subject: numberOf(phraseOfFind(element)), value: await countElements(run, element) };
  }
  return extract(element, extractDescriptor, run, findMs);
}

export const numberOf = (phrase: Phrase): Phrase => say`the number of ${withoutArticle(phrase)}`;

/** What a value was taken from: the text of the "Total" element. */
export const partOf = (attribute: string, phrase: Phrase): Phrase =>
  attribute === 'innerText' || attribute === 'chosenText'
    ? say`the text of ${phrase}`
    : say`the ${attribute} of ${phrase}`;

/** What an assertion or a new variable takes from an element, a cookie or an e-mail. */
export async function extract(
  find: FindElementDescriptor,
  { attribute, extractType }: ExtractDescriptor = {
    attribute: 'innerText',
    extractType: 'extract_attribute',
  },
  run: StepRun,
  findMs?: number,
): Promise<FoundValue> {
  const phrase = phraseOfFind(find);
  if (find.findType === 'find_cookie') {
    const cookie = await run.until(
      () => findCookie(run, find.findTarget as CookieSelector),
      found => found !== undefined,
      findMs ?? run.patience.assert,
    );
    if (!cookie) throw new StepFailure(say`${capitalized(phrase)} is not there.`);
    return { subject: partOf(attribute, phrase), value: readCookie(cookie, attribute) };
  }
  if (find.findType === 'find_email') {
    const email = await findEmail(run, find.findTarget);
    if (!email) throw new StepFailure(say`${capitalized(phrase)} has not arrived.`);
    return { subject: partOf(attribute, phrase), value: email.input_properties?.[attribute] };
  }
  const source: ValueSource = {
    kind: extractType === 'extract_css_properties' ? 'css' : 'attribute',
    name: attribute,
  };
  const wish = { read: source, ...(findMs !== undefined && { patienceMs: findMs }) };
  return run.onElement(
    find,
    async ({ frame, key, read }) => {
      const { value, isSecret } = read ?? (await run.session.hosts.call(frame, 'read', [key, source]));
      return { subject: partOf(attribute, phrase), value, isSecret, kind: source.kind };
    },
    wish,
  );
}

export function judgeValue(
  found: FoundValue,
  condition: ConditionDescriptor,
  variables: Session['variables'],
): Verdict {
  const { subject, value, isSecret } = found;
  const actual = normalizeText(stringify(value), false);
  const shownActual = isSecret ? HIDDEN_VALUE : actual;
  if (condition.conditionType !== ConditionType.Comparison) {
    const holds = Boolean(value) && actual !== 'false' && actual !== '0';
    return { holds, because: say`${capitalized(subject)} is ${quoted(shownActual)}` };
  }
  const { comparisonType, conditionOptions } = condition;
  const expected = expectedText(condition, variables);
  // Pages take "aria-invalid" away when all is well: an attribute that is not there is an empty one.
  const isMissing = value === undefined && !found.kind;
  const compared = typeof value === 'number' || isMissing ? value : actual;
  const mismatch = compareInTime(
    comparisonType,
    compared,
    expected,
    conditionOptions?.caseInsensitive === true,
    found.kind === 'css' ? 'style' : 'page',
  );
  const isHidden = isSecret || mentionsSecret(condition.comparatorValue, variables);
  const [shown, shownExpected] = [actual, expected].map(text => (isHidden ? HIDDEN_VALUE : shorten(text)));
  const because = tellComparison(subject, shown!, comparisonType, shownExpected!, mismatch);
  return { holds: !mismatch, because };
}

/** What came of a comparison, without the end of the sentence. */
export function tellComparison(
  subject: Phrase,
  actual: string,
  comparator: string,
  expected: string,
  mismatch: Mismatch | undefined,
): Phrase {
  const thing = capitalized(subject);
  const [is, wanted] = [quoted(actual), quoted(expected)];
  if (mismatch === 'missing') return say`${thing} is not there`;
  if (!mismatch) return say`${thing} is ${is}`;
  if (mismatch === 'incomparable')
    return say`${thing} is ${is}, which can't be compared by size with ${wanted}`;
  if (mismatch === 'ambiguous')
    return say`${thing} is ${is}, and the test expects ${wanted}: one of them is a number that can be read in two ways`;
  if (mismatch === 'no pattern')
    return say`${thing} is ${is}, but what the test expects is no pattern: ${wanted}`;
  const claim = phraseOf(`{} ${getAssertionHumanizedText(comparator)} {}`, say`it`, wanted);
  return say`${thing} is ${is}, but the test expects that ${claim}`;
}

function expectedText(
  { comparisonType, comparatorValue }: ComparisonCondition,
  variables: Session['variables'],
): string {
  const text = stringify(resolveValue(comparatorValue, variables));
  return comparisonType === 'matches_regex' ? text : normalizeText(text, false);
}

/** As much of a text as a sentence about it can hold. */
export const shorten = (text: string, length = 120): string =>
  text.length > length ? `${truncateText(text, length)}…` : text;
