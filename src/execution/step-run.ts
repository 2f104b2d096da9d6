import type { FindElementDescriptor, Phrase } from '../model/page/index.ts';
import type { VornStep } from '../model/steps/script/index.ts';
import type { ChromeFrame } from './chrome/chrome-frame.ts';
import type { ChromePage } from './chrome/chrome-page.ts';
import { isGone } from './chrome/script-worlds.ts';
import type { SingleStepOptions, StepFind, StepResult } from './contract.ts';
import { type Finding, type FindWish, findElement, found } from './finding/finding.ts';
import { lookInLists } from './finding/list-search.ts';
import type { Search } from './finding/search.ts';
import { type Target, TargetGone } from './finding/target.ts';
import type { FrameHost } from './page-host/contract.ts';
import { type Patience, patienceFor } from './patience.ts';
import type { Recall } from './recall.ts';
import type { Session } from './session.ts';
import { resolveText, resolveValue, saveVariable, type VariableKind } from './values/values.ts';

/** What a verb answers: what was done, or a result that says more. */
export type StepOutcome = Phrase | (Partial<StepResult> & { said: Phrase });

export const resultOf = (outcome: StepOutcome): Partial<StepResult> & { said: Phrase } =>
  'said' in outcome ? outcome : { said: outcome };

/** Carries out one kind of step. */
export type Verb<Descriptor> = (descriptor: Descriptor, run: StepRun) => Promise<StepOutcome>;

const maxAttempts = 3;

/** One step while it runs, and all that its verb may use. */
export class StepRun implements Search {
  /** Of the last element that was found. */
  find: StepFind | undefined;
  /** In which the step has begun. */
  readonly page: ChromePage | undefined;
  private readonly found: Target[] = [];

  constructor(
    readonly session: Session,
    readonly options: SingleStepOptions,
    readonly recall: Recall,
    private readonly performInside: (step: VornStep, run: StepRun) => Promise<StepResult>,
  ) {
    const { pageFrameContext } = session;
    this.page = pageFrameContext.pages.get(pageFrameContext.getCurrentPageId());
  }

  get signal(): AbortSignal {
    return this.recall.signal;
  }

  get patience(): Patience {
    const { context, retriesAreOff } = this.session;
    return patienceFor(context.pageInteractionSpeed, retriesAreOff);
  }

  get frame(): ChromeFrame {
    return this.session.pageFrameContext.currentFrame;
  }

  /** Runs another step as a part of this one. */
  perform(step: VornStep): Promise<StepResult> {
    this.recall.finishActing();
    return this.performInside(step, this);
  }

  /** Throws once the user has stopped the step: nothing more may happen in the page then. */
  goOn(): void {
    this.recall.goOn();
  }

  /** The same before what must not happen twice; from here on the user can't stop the step any more. */
  beginToAct(): void {
    this.recall.beginToAct();
  }

  pause(milliseconds: number): Promise<void> {
    return this.recall.pause(milliseconds);
  }

  /** Asks until the answer will do or the time is over, and gives the last one. */
  async until<Answer>(
    ask: () => Promise<Answer>,
    willDo: (answer: Answer) => boolean,
    patienceMs: number,
    periodMs = 100,
  ): Promise<Answer> {
    for (const end = performance.now() + patienceMs; ; ) {
      const answer = await ask();
      if (willDo(answer) || this.session.retriesAreOff || performance.now() >= end) return answer;
      await this.pause(periodMs);
    }
  }

  async look(find: FindElementDescriptor, wish?: FindWish): Promise<Finding> {
    const finding = await findElement(this, find, wish);
    if ('target' in finding) {
      this.find = finding.target.find;
      this.found.push(finding.target);
    }
    return finding;
  }

  /** The page need not keep what no step will ask for again. */
  forgetElements(): void {
    const { held, written, hosts } = this.session;
    const isKept = ({ key }: Target) => key === held?.key || key === written?.target.key;
    for (const target of this.found) if (!isKept(target)) hosts.forget(target.frame, target.key);
  }

  /** Finds the element and acts on it, once more when the page has drawn it anew in between. */
  async onElement<Result>(
    find: FindElementDescriptor,
    act: (target: Target) => Promise<Result>,
    wish?: FindWish,
  ): Promise<Result> {
    for (let attempt = 1; ; attempt++) {
      const target = found(await lookInLists(this, find, wish));
      try {
        // What is done with the element notices whether it has gone.
        if (this.session.context.highlightElements) this.ask(target, 'mark').catch(() => {});
        return await act(target);
      } catch (error) {
        // The next document may have the element, too.
        const isLost = error instanceof TargetGone || (isGone(error) && !this.recall.isActing);
        if (!isLost || target.frame.page().isClosed()) throw error;
        this.recall.finishActing();
        if (attempt === maxAttempts || this.session.retriesAreOff) throw error;
      }
    }
  }

  /** Asks the host of the element's frame about the element. */
  ask<
    Name extends
      | 'mark'
      | 'pressed'
      | 'beginTyping'
      | 'focus'
      | 'dialogOver'
      | 'hasKeyboard'
      | 'describe'
      | 'fileInput',
  >({ frame, key }: Target, name: Name): Promise<Awaited<ReturnType<FrameHost[Name]>>> {
    this.goOn();
    return this.session.hosts.call(frame, name, [key] as never);
  }

  text(text: string | undefined): string {
    return resolveText(text, this.session.variables);
  }

  value<Value>(value: Value): Value {
    return resolveValue(value, this.session.variables);
  }

  saveVariable(name: string, value: unknown, kind: VariableKind): void {
    saveVariable(this.session.variables, name, value, kind);
  }
}
