/*
 * Carries one step from its text or parsed form to a `StepResult`. `ActiveStep` races the work
 * against an interruption, and both success and failure are turned into results with a sentence
 * for the user. The work itself goes through `carryOut`, which looks up the verb, waits for what
 * the last step set off and then runs it. Steps inside a flow take the same path through
 * `performInside`, sharing the session and the recall of the outer step. That shared recall
 * decides whether a step can still be called back or has to finish.
 */
import { type OtherName, withOtherName } from '../find/selectors/index.ts';
import { type ElementSelector, inEnglish, type Phrase, quoted, say } from '../model/page/index.ts';
import { asksForValue, parseStatements, type VornStep } from '../model/steps/script/index.ts';
import { awaitAnswersToLastStep, awaitOutcome } from './answers-to-step.ts';
import { describeBreak } from './broken.ts';
import {
  type ExecutableStep,
  type SingleStepOptions,
  type StepFind,
  type StepResult,
  StepStatus,
  StepsActiveStatus,
} from './contract.ts';
import { pressHeld } from './drag.ts';
import { found } from './finding/finding.ts';
import { phraseOfSelector, tellOfAlike } from './finding/phrases.ts';
import { reach } from './finding/reach.ts';
import { TargetGone } from './finding/target.ts';
import { interruptionOf } from './interruption.ts';
import { Recall } from './recall.ts';
import type { Session } from './session.ts';
import { StepFailure, told } from './step-failure.ts';
import { resultOf, type StepOutcome, StepRun } from './step-run.ts';
import { findVerb } from './steps/index.ts';
import { isAboutNone } from './values/value-check.ts';
import { withPresentFinds } from './values/values.ts';

/** A step from its start to its result. It always comes to an end: with the browser, its page or by the user. */
export class ActiveStep {
  readonly result: Promise<StepResult>;
  /** Settles with the result, whatever that is. */
  readonly ended: Promise<void>;
  private readonly recall = new Recall();

  /** Without a step: no other follows, and what the last one has led to is waited for. */
  constructor(session: Session, step: ExecutableStep | undefined, options: SingleStepOptions = {}) {
    // `parseStep` runs before `execute` is called, so a text that isn't exactly one statement
    // throws from the constructor instead of rejecting `result`.
    this.result = this.execute(session, step === undefined ? step : parseStep(step), options);
    this.ended = this.result.then(
      () => {},
      () => {},
    );
  }

  /** False: the step has begun to act, and comes to its end by itself. */
  stop(): boolean {
    // If the step is already acting, the recall keeps this reason, and it takes effect only if the
    // step calls `finishActing` later.
    return this.recall.callBack(new StepFailure(say`Stopped by the user.`, { status: StepStatus.Skipped }));
  }

  private async execute(
    session: Session,
    step: VornStep | undefined,
    options: SingleStepOptions,
  ): Promise<StepResult> {
    // Decided before any run is created or dialog setting touched, so a skipped step leaves
    // `lastStep` as it was.
    if (session.conditionalContext.stepsAreActive === StepsActiveStatus.Inactive) {
      const said = say`Skipped: the step stands in a branch that is not taken.`;
      return { status: StepStatus.Skipped, ...told(said) };
    }
    const run = new StepRun(session, options, this.recall, performInside);
    const begunAt = performance.now();
    const { dialogs } = session.browser;
    const messages: string[] = [];
    dialogs.onAccepted = message => messages.push(message);
    dialogs.acceptAll(true);
    const interruption = interruptionOf(run);
    try {
      const work = step ? carryOut(step, run) : awaitOutcome(run);
      // The race doesn't cancel the loser: work that lost goes on until `recall.end` below makes
      // its next `goOn` or pause throw.
      const outcome = await Promise.race([work, interruption.happens]);
      return describeSuccess(outcome, run.find, messages);
    } catch (error) {
      // Awaited here so that the failure is described before the `finally` block forgets the
      // elements and stops accepting dialogs.
      return await describeFailure(error, run);
    } finally {
      // What is still under way must not act on the page any more.
      this.recall.end(new StepFailure(say`The step is over.`));
      interruption.forget();
      dialogs.acceptAll(false);
      // `isActing` is still true here if the step acted, as ending the recall doesn't reset it.
      if (step) session.lastStep = { begunAt, endedAt: performance.now(), hasActed: this.recall.isActing };
      run.forgetElements();
    }
  }
}

/** A step of a flow that is itself a step. */
async function performInside(step: VornStep, outer: StepRun): Promise<StepResult> {
  // Only `tellAttempt` is handed on; the other options of the outer step don't apply to the inner
  // one.
  const { tellAttempt } = outer.options;
  const run = new StepRun(outer.session, { tellAttempt }, outer.recall, performInside);
  try {
    return describeSuccess(await carryOut(step, run), run.find, []);
  } catch (error) {
    // If the whole step was called back, this throws, so that the outer step ends too instead of
    // taking the inner failure for an ordinary one.
    outer.goOn();
    return describeFailure(error, run);
  }
}

/**
 * Steps that are parsed already pass through; a text with no statement or with two is refused.
 */
function parseStep(step: ExecutableStep): VornStep {
  if (typeof step !== 'string') return step;
  const [statement, ...others] = parseStatements(step);
  if (!statement || others.length) throw new Error(`Expected the text of one step: ${step.slice(0, 80)}`);
  return statement;
}

async function carryOut(step: VornStep, run: StepRun): Promise<StepOutcome> {
  const verb = findVerb(step.getActionCode());
  if (!verb) throw new StepFailure(say`vorn cannot run ${quoted(step.getStepName())} steps in a browser.`);
  const descriptor = withPresentFinds(step.toStepDescriptor(), run.session.variables);
  // What the page is still asking for may be what should not be there.
  await awaitAnswersToLastStep(run, isAboutNone(descriptor) ? run.patience.act : undefined);
  // Has to come before `pressHeld` and the verb: showing an element must not press or carry out
  // anything.
  if (run.options.findOnly) return showElement(descriptor, run);
  // A `release` step is left to deal with the held press itself.
  if (step.getActionCode() !== 'release') await pressHeld(run);
  return verb(descriptor, run);
}

async function showElement(descriptor: { find?: object }, run: StepRun): Promise<StepOutcome> {
  const { find } = descriptor;
  if (!find || !('findType' in find)) return say`The step is about no element of the page.`;
  const target = found(
    await run.look(find as never, asksForValue(descriptor) ? { read: { kind: 'text', name: '' } } : {}),
  );
  try {
    // An element that is found but can't be reached still passes, with a sentence that says so;
    // errors other than a `StepFailure` go on to the caller.
    target.find.rectangle = (await reach(run, target, 'place', 'show')).box;
  } catch (error) {
    if (!(error instanceof StepFailure)) throw error;
    return say`Found ${target.phrase}, though it is not to be seen.`;
  }
  await run.ask(target, 'mark');
  return say`Found ${target.phrase}.`;
}

function describeSuccess(outcome: StepOutcome, find: StepFind | undefined, messages: string[]): StepResult {
  const result = resultOf(outcome);
  const healed = find?.healedSelector;
  // Either remark may be missing. The check on `remarks.length` below matters, as `reduce` without
  // a first value throws on an empty list.
  const remarks = [find?.alike && tellOfAlike(find.alike), result.remark].filter(each => each !== undefined);
  return {
    status: StepStatus.Passed,
    ...(find && { find }),
    ...result,
    ...(remarks.length && { remark: remarks.reduce((first, next) => say`${first} ${next}`) }),
    ...told(withMessages(healed ? withChange(result.said, healed, find.otherName) : result.said, messages)),
  };
}

/** What the element is now, unless the sentence names it already. */
function withChange(said: Phrase, healed: ElementSelector, otherName?: OtherName): Phrase {
  if (otherName) return withOtherName(said, otherName);
  const present = phraseOfSelector(healed);
  // Compared in English and without regard to case, whatever language the sentence is shown in.
  const isSaid = inEnglish(said).toLowerCase().includes(inEnglish(present).toLowerCase());
  return isSaid
    ? say`${said} It has changed since the step was recorded.`
    : say`${said} It has changed since the step was recorded and is now ${present}.`;
}

const notedMessages = 3;

/** A page may say the same for as long as one lets it. */
function withMessages(said: Phrase, messages: string[]): Phrase {
  // Messages A, A, B are quoted as A and B, and as 3 is more than 2, the count of 3 is added. Four
  // different ones give three quotes and a count of 4. A single message gets no count.
  const noted = [...new Set(messages)].slice(0, notedMessages);
  const withAll = noted.reduce(
    (before, message) => say`${before} The page said ${quoted(message)}, which was accepted.`,
    said,
  );
  return messages.length > noted.length ? say`${withAll} It has asked ${messages.length} times.` : withAll;
}

async function describeFailure(
  error: unknown,
  { session: { browser }, page, find }: StepRun,
): Promise<StepResult> {
  const status = StepStatus.Failed;
  const result = { status, ...(find && { find }) };
  // `error.result` is spread last, so a status it carries, such as Skipped, replaces Failed.
  if (error instanceof StepFailure) return { ...result, ...told(error.reason), ...error.result };
  // Only with a live browser is the element itself to blame; otherwise the break is described
  // below.
  if (error instanceof TargetGone && browser.isConnected()) {
    return { ...result, ...told(say`The element disappeared from the page before it could be used.`) };
  }
  return { ...result, isConditionalFailure: true, ...told(await describeBreak(error, browser, page)) };
}
