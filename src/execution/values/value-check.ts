import {
  type CookieSelector,
  capitalized,
  type FindDescriptor,
  type FindElementDescriptor,
  type Phrase,
  PropertyComparator,
  quoted,
  say,
  shownVariableName,
} from '../../model/page/index.ts';
import { normalizeLocationAttributes } from '../../model/steps/index.ts';
import {
  ConditionType,
  type ExtractDescriptor,
  isAIPromptCondition,
  isGetCurrentLocationDescriptor,
  isGetVariableDescriptor,
  isGetViewportDescriptor,
  type ValueCheckDescriptor,
} from '../../model/steps/script/index.ts';
import { absenceMs, countElements, type FindWish } from '../finding/finding.ts';
import { phraseOfAsked, phraseOfSelector, phraseOfWanted } from '../finding/phrases.ts';
import type { ValueSource } from '../page-host/contract.ts';
import { remarkOn } from '../pages/open-page.ts';
import { StepFailure, Undecided } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import { findCookie, readCookie } from './cookies.ts';
import { findEmail } from './emails.ts';
import { takePicture } from './picture.ts';
import { judgeByPrompt } from './prompt-check.ts';
import { mentionsSecret, resolveValue } from './values.ts';
import {
  type FoundValue,
  isNegation,
  isWantedThere,
  judgeValue,
  numberOf,
  partOf,
  tellPresence,
  type Verdict,
} from './verdict.ts';

export interface CheckPatience {
  /** Until the check holds. */
  holdMs: number;
  /** Until its element is there. */
  findMs?: number;
}

/** Whether it holds, or decides, by what is not there: as long as the page has not answered, nothing is. */
export function isAboutNone(descriptor: object): boolean {
  const { conditionDescriptor, countDescriptor, actionCode } = descriptor as Partial<ValueCheckDescriptor> & {
    actionCode?: string;
  };
  if (conditionDescriptor?.conditionType === ConditionType.Presence)
    return actionCode !== 'assert' || !isWantedThere(conditionDescriptor);
  const isComparison = conditionDescriptor?.conditionType === ConditionType.Comparison;
  return countDescriptor !== undefined || (isComparison && isNegation(conditionDescriptor.comparisonType));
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
    const isWanted = isWantedThere(condition);
    return judgePresence(check.find as FindElementDescriptor, isWanted, run, findMs);
  }
  return judgeValue(await takeValue(check, run, findMs), condition, run.session.variables);
}

async function judgePresence(
  find: FindElementDescriptor,
  isWanted: boolean,
  run: StepRun,
  findMs: number | undefined,
): Promise<Verdict> {
  let phrase = phraseOfWanted(find);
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
    if (!isWanted) return isFound(bounded, { expectMissing: true, patienceMs: absenceMs });
    // Whoever asks whether an element is there, or waits for it, means that one and nothing that resembles it.
    if (findMs !== undefined) return isFound(find, { expectMissing: true, patienceMs: findMs });
    if (!waitUntil || autoHealOptions?.isAutoHealAuthorized) return isFound(find);
    if (!timeoutSeconds) return isFound(find, { expectMissing: true });
    return isFound(bounded, { expectMissing: true, patienceMs: timeoutSeconds * 1000 });
  };
  const mayBeNone = !isWanted || findMs !== undefined;
  const { found: there, remark } = await lookOnceLoaded(run, isThere, found => found || !mayBeNone);
  return { holds: there === isWanted, because: tellPresence(phrase, there), ...(remark && { remark }) };
}

/** As long as the page shows that more is to come, nobody can say that there is nothing. */
async function lookOnceLoaded<Found>(
  run: StepRun,
  look: () => Promise<Found>,
  isAny: (found: Found) => boolean,
): Promise<{ found: Found; remark?: Phrase }> {
  const found = await look();
  // What is missing from a page that the server does not have says little.
  const onPage = isAny(found) ? {} : remarkOn(run.session.browser, run.frame);
  const isLoading = () => run.session.hosts.call(run.frame, 'isLoading', []);
  if (isAny(found) || !(await isLoading())) return { found, ...onPage };
  const isLoadingStill = await run.until(
    async () => isLoading(),
    isWaiting => !isWaiting,
    run.patience.act,
  );
  const remark = say`The page shows that it is still loading.`;
  return { found: await look(), ...(isLoadingStill && { remark }) };
}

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
    const count = () => countElements(run, element);
    const { found: value, remark } = await lookOnceLoaded(run, count, Boolean);
    return { subject: numberOf(phraseOfWanted(element)), value, remark };
  }
  return extract(element, extractDescriptor, run, findMs);
}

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
  const phrase = phraseOfAsked(find);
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
      const { value, isSecret, isForeign } =
        read ?? (await run.session.hosts.call(frame, 'read', [key, source]));
      const remark = isForeign
        ? say`Elements of this kind have no ${quoted(attribute)}, so the check compares nothing.`
        : attribute === 'innerText' && isFoundByText(find)
          ? say`The element is looked for by this text, so the check only says that it is there.`
          : undefined;
      return { subject: partOf(attribute, phrase), value, isSecret, kind: source.kind, remark };
    },
    wish,
  );
}

/** People may have chosen "its text is …" to tell the element from others. */
function isFoundByText({ findTarget }: FindElementDescriptor): boolean {
  const { text } = (findTarget as Partial<FindDescriptor>).configuration?.propertyPreferences ?? {};
  return text?.intended === true && text.comparator !== PropertyComparator.CONTAINS;
}
