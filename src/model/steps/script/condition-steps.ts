/*
 * Models the steps that judge a value, which are the assertion and the IF and ELSE IF of a
 * conditional block, along with the bare steps for ELSE and END. A judging step is built from the
 * actions before its verb: `readValueCheck` sorts them into members that are assigned onto the
 * step, and the descriptor, script text, YAML and input variables are worked out from these
 * members. Coming from YAML, the static methods first make the actions, and for an assertion the
 * arguments, that the constructor takes. An IF or ELSE IF may rest on a single JavaScript action
 * instead, and then the value check functions are bypassed.
 */
import { fieldsOf } from '../../page/index.ts';
import { VornAction } from './action.ts';
import { BareStep } from './bare-step.ts';
import type { AIPrompt, ConditionAction } from './condition-action.ts';
import type { AssertDescriptor, ConditionalDescriptor } from './descriptors.ts';
import type { ExtractAction } from './extract-action.ts';
import { JavaScriptAction } from './javascript-action.ts';
import { convertObjectToZerezuzezoArgs, isRecord, type ScriptRecord } from './script-values.ts';
import { VornStep } from './step.ts';
import type { CountAction } from './value-actions.ts';
import {
  describeValueCheck,
  getValueCheckVariables,
  readValueCheck,
  type ValueAction,
  type ValueCheck,
  valueCheckFromYaml,
  valueCheckToYaml,
  writeValueCheck,
} from './value-check.ts';
import { type ObservationScope, OnFailure } from './vocabulary.ts';

interface AssertArguments {
  onFailure?: OnFailure;
  observationScope?: ObservationScope;
  [option: string]: unknown;
}

/** `<value>[.<extraction>].<condition>.assert([{onFailure: "FailTestAtEnd"}])` */
export class AssertStep extends VornStep implements ValueCheck {
  static override readonly zereZuzezoStepNames = ['assert'];
  static override readonly yamlZereZuzezoNames = ['Assert'];

  /**
   * The constructor fills these members through `Object.assign`, which the type checker cannot
   * follow. `declare` states their types without creating a field or asking for an initializer.
   */
  declare readonly primaryAction: ValueAction;
  declare readonly extractAction?: ExtractAction;
  declare readonly countAction?: CountAction;
  declare readonly conditionAction: ConditionAction;
  declare readonly aiPrompt?: AIPrompt;
  declare readonly assertionType: string | undefined;
  declare readonly assertionValue: unknown;
  declare readonly isWaitUntilStep: boolean;
  readonly assertArguments: AssertArguments | undefined;
  readonly onFailure: OnFailure;
  readonly observationScope: ObservationScope | undefined;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    Object.assign(this, readValueCheck(actions));
    // A first argument that is not a record is ignored here, and the defaults apply.
    this.assertArguments = isRecord(args[0]) ? args[0] : undefined;
    // With `||` an empty string falls back to the default too, which `??` would let through.
    this.onFailure = this.assertArguments?.onFailure || OnFailure.FailImmediately;
    this.observationScope = this.assertArguments?.observationScope;
  }

  /**
   * Takes out the members that describe the value check, which `yamlActions` gets from the same
   * record; what is left are the options of `assert`. `{assertionType: "equals", onFailure:
   * "FailTestAtEnd"}` gives `[{onFailure: "FailTestAtEnd"}]`, and with nothing left the list is
   * empty, so `assertArguments` stays undefined. A member added to the value check has to be named
   * here as well, or it would be taken for an option.
   */
  static override yamlArguments(members: ScriptRecord): unknown[] {
    const {
      attribute,
      extractType,
      assertionType,
      assertionValue,
      aiPrompt,
      target,
      conditionOptions,
      ...options
    } = members;
    return Object.keys(options).length ? [options] : [];
  }

  static override yamlActions(members: ScriptRecord): VornAction[] {
    return valueCheckFromYaml(members);
  }

  override toStepDescriptor(): AssertDescriptor {
    return {
      ...describeValueCheck(this),
      onFailure: this.onFailure,
      ...(this.observationScope && { observationScope: this.observationScope }),
      actionCode: this.actionCode,
    };
  }

  /**
   * Leaves the default unwritten. With `{onFailure: "FailImmediately"}` alone, `options` is empty,
   * the text is `{}`, and the result ends in `.assert()`. With another `onFailure` the arguments
   * are written in full.
   */
  override toZerezuzezo(): string {
    const { onFailure, ...options } = this.assertArguments ?? {};
    const written = onFailure === OnFailure.FailImmediately ? options : this.assertArguments;
    const text = written ? convertObjectToZerezuzezoArgs(written) : '{}';
    return `${writeValueCheck(this)}.assert(${text === '{}' ? '' : text})`;
  }

  override getInputVariables(): string[] {
    return getValueCheckVariables(this);
  }

  /**
   * Holds for every setting but the immediate failure, so it also holds wherever `canFailAtEnd`
   * does.
   */
  override canContinueOnFailure(): boolean {
    return this.onFailure !== OnFailure.FailImmediately;
  }

  override canFailAtEnd(): boolean {
    return this.onFailure === OnFailure.FailTestAtEnd;
  }

  /**
   * The options are spread last, so they win over a member of the check with the same name.
   * `yamlArguments` separates the two again.
   */
  protected override yamlMembers(): ScriptRecord {
    return { ...valueCheckToYaml(this), ...this.assertArguments };
  }
}

/** Opens a conditional block: `<value check>.conditional_if()`, or a snippet whose result counts as true. */
export class IfConditionStep extends VornStep implements Partial<Omit<ValueCheck, 'primaryAction'>> {
  static readonly stepName: string = 'conditional_if';
  static override readonly zereZuzezoStepNames = ['conditional_if'];
  static override readonly yamlZereZuzezoNames = ['If'];

  /**
   * Either the source of the value or the snippet itself. A snippet leaves the members below
   * unset, which is why even `conditionAction` is optional here.
   */
  declare readonly primaryAction: ValueAction | JavaScriptAction;
  declare readonly extractAction?: ExtractAction;
  declare readonly countAction?: CountAction;
  declare readonly conditionAction?: ConditionAction;
  declare readonly aiPrompt?: AIPrompt;
  declare readonly assertionType?: string | undefined;
  declare readonly assertionValue?: unknown;
  declare readonly isWaitUntilStep?: boolean;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    // The call that closes the branch before an ELSE IF is no part of its condition.
    const condition = actions.filter(action => action.name !== ElseStep.stepName);
    const [first] = condition;
    // A snippet is the whole condition only when it stands alone; with further actions the list
    // goes to `readValueCheck`. In `conditional_else().evaluate_js({…}).conditional_else_if()` the
    // filter has already removed the first call, so one action is left and the snippet is
    // recognised.
    const isSnippet = condition.length === 1 && first instanceof JavaScriptAction;
    Object.assign(this, isSnippet ? { primaryAction: first } : readValueCheck(condition));
  }

  static override yamlActions(members: ScriptRecord): VornAction[] {
    return IfConditionStep.getActionsFromYamlForCondition(members);
  }

  /**
   * Shared with `ElseIfConditionStep`, which puts the else call in front of the result. A
   * `javaScript` member takes precedence, and no value check is built beside it.
   */
  static getActionsFromYamlForCondition(body: ScriptRecord): VornAction[] {
    return body.javaScript ? [JavaScriptAction.fromYaml(body)] : valueCheckFromYaml(body);
  }

  override toStepDescriptor(): ConditionalDescriptor {
    const { primaryAction, actionCode } = this;
    if (!(primaryAction instanceof JavaScriptAction))
      return { ...describeValueCheck(this.check()), actionCode };
    // Kept in a variable because the map finds its keys by identity: the key has to be the very
    // object that stands in the descriptor.
    const javaScript = primaryAction.toDescriptor();
    return { javaScript, descriptorToActionMap: new Map([[javaScript, primaryAction]]), actionCode };
  }

  override toZerezuzezo(): string {
    return `${this.conditionToZerezuzezo()}.conditional_if()`;
  }

  override getInputVariables(): string[] {
    const { primaryAction } = this;
    return primaryAction instanceof JavaScriptAction
      ? primaryAction.getInputVariables()
      : getValueCheckVariables(this.check());
  }

  /**
   * Gives the condition without a closing verb, so that ELSE IF can set it between
   * `conditional_else()` and its own verb.
   */
  protected conditionToZerezuzezo(): string {
    const { primaryAction } = this;
    return primaryAction instanceof JavaScriptAction
      ? primaryAction.toZerezuzezo()
      : writeValueCheck(this.check());
  }

  protected override yamlMembers(): ScriptRecord {
    const { primaryAction } = this;
    return primaryAction instanceof JavaScriptAction
      ? primaryAction.toYaml()
      : valueCheckToYaml(this.check());
  }

  /**
   * The cast is needed because this class declares the members of a value check as optional. It
   * holds only when `primaryAction` is not a JavaScript action, so callers have to test that
   * first, as the four methods above do.
   */
  private check(): ValueCheck {
    return this as unknown as ValueCheck;
  }
}

/** Ends one branch and opens the next: `conditional_else().<condition>.conditional_else_if()`. */
export class ElseIfConditionStep extends IfConditionStep {
  static override readonly stepName = 'conditional_else_if';
  static override readonly zereZuzezoStepNames = ['conditional_else_if'];
  static override readonly yamlZereZuzezoNames = ['ElseIf'];

  /**
   * One `ElseIf` entry in YAML stands for two things in the script, the end of the previous branch
   * and a new condition, so the else call is added in front. It goes to the base constructor with
   * the other actions and is skipped only when the condition is read.
   */
  static override yamlActions(members: ScriptRecord): VornAction[] {
    return [
      new VornAction(ElseStep.stepName, ElseIfConditionStep.stepName),
      ...IfConditionStep.getActionsFromYamlForCondition(members),
    ];
  }

  override toZerezuzezo(): string {
    return `conditional_else().${this.conditionToZerezuzezo()}.conditional_else_if()`;
  }
}

/** The steps that judge a value. */
export type CheckStep = AssertStep | IfConditionStep;

export class ElseStep extends BareStep {
  /**
   * `IfConditionStep` compares action names with this value to keep the else call out of a
   * condition, so it has to stay equal to the verb in the script.
   */
  static readonly stepName = 'conditional_else';
  static override readonly zereZuzezoStepNames = ['conditional_else'];
  static override readonly yamlZereZuzezoNames = ['Else'];
}

export class EndStep extends BareStep {
  static readonly stepName = 'conditional_end';
  static override readonly zereZuzezoStepNames = ['conditional_end'];
  static override readonly yamlZereZuzezoNames = ['End'];
}

/**
 * Goes by the name that the step reports instead of its class; an object without `getStepName`
 * gives false.
 */
export function isElseIfConditionStep(step: unknown): step is ElseIfConditionStep {
  return fieldsOf(step).getStepName?.() === 'ElseIf';
}
