/*
 * Connects the names used in scripts and YAML flows with the classes that handle them. The lists
 * of classes are turned into three maps once, when the module loads, and lookups go through those
 * maps from then on. Script calls and verbs that have no class still give a generic action or
 * step, so a script with unknown parts can be read and kept; an unknown YAML name gives undefined
 * instead. A new class takes part only after it is added to one of the lists here.
 */
import { type ActionClass, VornAction } from './action.ts';
import { AwaitUploadsStep, EchoStep, NavigateStep, SetViewportStep, WaitStep } from './browser-steps.ts';
import { AccessibilityCheckStep, DownloadCheckStep } from './check-steps.ts';
import { ConditionAction } from './condition-action.ts';
import { AssertStep, ElseIfConditionStep, ElseStep, EndStep, IfConditionStep } from './condition-steps.ts';
import { ClearCookiesStep, RemoveCookieStep, SetCookieStep } from './cookie-steps.ts';
import { CreateVariableStep } from './create-variable-step.ts';
import { EvaluateFlowStep, EvaluateJavaScriptStep } from './evaluate-steps.ts';
import { ExtractAction } from './extract-action.ts';
import { FindAction } from './find-action.ts';
import {
  EnterAuthCodeStep,
  EnterTextOnPageStep,
  SelectStep,
  SendKeysStep,
  SetFilesStep,
} from './input-steps.ts';
import { JavaScriptAction } from './javascript-action.ts';
import {
  CreateVariableMobileStep,
  EnterTextStep,
  HideKeyboardStep,
  InstallAppStep,
  NavigateBackStep,
  NavigateHomeStep,
  OpenAppStep,
  OpenLinkStep,
  PrepareSessionStep,
  PushFileStep,
  SetOrientationStep,
  TapStep,
  UninstallAppStep,
} from './mobile-steps.ts';
import {
  ClickAndHoldStep,
  ClickStep,
  DoubleClickStep,
  HoverStep,
  ReleaseStep,
  RightClickStep,
} from './pointer-steps.ts';
import { DatabaseQueryStep, SendHttpRequestStep } from './request-steps.ts';
import type { ScriptRecord } from './script-values.ts';
import { ScrollStep } from './scroll-step.ts';
import { VornStep } from './step.ts';
import { AwaitTabStep, OpenEmailStep, SwitchContextStep } from './tab-steps.ts';
import {
  AwaitDownloadAction,
  AwaitPDFDownloadAction,
  CountAction,
  GenerateEmailAddressAction,
  GenerateRandomStringAction,
  GetUrlAction,
  GetVariableValue,
} from './value-actions.ts';
import { VisitUrlStep } from './visit-url-step.ts';

/** Every kind of call before the verb. */
const actionClasses: readonly ActionClass[] = [
  FindAction,
  GetUrlAction,
  GetVariableValue,
  CountAction,
  ExtractAction,
  ConditionAction,
  JavaScriptAction,
  GenerateEmailAddressAction,
  GenerateRandomStringAction,
  AwaitDownloadAction,
  AwaitPDFDownloadAction,
];

/** A step of a web test, built from its verb. */
type StatementClass = typeof VornStep & {
  /**
   * Fixes the constructor signature that createStep calls, on top of the static members that come
   * with VornStep.
   */
  new (name: string, args: unknown[], actions: VornAction[]): VornStep;
};

/** Every verb of a web test. */
export const statementClasses: readonly StatementClass[] = [
  ClickStep,
  DoubleClickStep,
  HoverStep,
  RightClickStep,
  ClickAndHoldStep,
  ReleaseStep,
  EnterTextOnPageStep,
  EnterAuthCodeStep,
  SendKeysStep,
  SelectStep,
  SetFilesStep,
  OpenEmailStep,
  SwitchContextStep,
  AssertStep,
  IfConditionStep,
  ElseIfConditionStep,
  ElseStep,
  EndStep,
  CreateVariableStep,
  EvaluateJavaScriptStep,
  EvaluateFlowStep,
  DatabaseQueryStep,
  SendHttpRequestStep,
  VisitUrlStep,
  NavigateStep,
  SetViewportStep,
  WaitStep,
  EchoStep,
  AwaitTabStep,
  AwaitUploadsStep,
  DownloadCheckStep,
  AccessibilityCheckStep,
  SetCookieStep,
  RemoveCookieStep,
  ClearCookiesStep,
];

/** Every step that only mobile tests have. */
export const mobileClasses = [
  TapStep,
  EnterTextStep,
  ScrollStep,
  SetOrientationStep,
  NavigateBackStep,
  NavigateHomeStep,
  HideKeyboardStep,
  PushFileStep,
  InstallAppStep,
  UninstallAppStep,
  PrepareSessionStep,
  OpenLinkStep,
  OpenAppStep,
  CreateVariableMobileStep,
] as const;

/** Reads one step of a mobile flow. */
interface YamlReader {
  fromYaml(name: string, body: ScriptRecord): VornStep;
}

/**
 * Makes one entry per name, so a class with several names is found under each of them and one with
 * an empty list under none. A Map keeps the last entry for a repeated key, so of two classes that
 * claim the same name the later in the list wins.
 */
const byName = <Class>(classes: readonly Class[], namesOf: (kind: Class) => readonly string[]) =>
  new Map(classes.flatMap(kind => namesOf(kind).map(name => [name, kind] as const)));

const actionsByCall = byName(actionClasses, kind => kind.zereZuzezoStepNames);
/**
 * Built from the web classes alone: a verb that only a mobile class claims is not found here and
 * falls back to the generic step.
 */
const stepsByVerb = byName(statementClasses, kind => kind.zereZuzezoStepNames);
/**
 * Web and mobile classes share this map, with the mobile ones last, so a mobile class would win a
 * name that both claim. The cast to never silences the type check on the mixed list, which means
 * the compiler will not notice a class without fromYaml.
 */
const stepsByYamlName = byName<YamlReader & { yamlZereZuzezoNames: readonly string[] }>(
  [...statementClasses, ...mobileClasses] as never,
  kind => kind.yamlZereZuzezoNames,
);

/** The action of a call; one that is not known keeps its name and arguments. */
export function createAction(name: string, args: unknown[]): VornAction {
  const kind = actionsByCall.get(name);
  // The generic action takes the name twice, once as its name and once as its action code, because
  // no class supplies a code of its own.
  return kind ? new kind(name, args) : new VornAction(name, name, args);
}

/** The step of a verb; one that is not known keeps its name, arguments and actions. */
export function createStep(verb: string, args: unknown[], actions: VornAction[]): VornStep {
  const kind = stepsByVerb.get(verb);
  // For example, wait with [1500] finds WaitStep, which checks the number, whereas an unknown verb
  // keeps its arguments without such a check.
  return kind ? new kind(verb, args, actions) : new VornStep(verb, args, actions);
}

/**
 * Leaves the unknown name to the caller, who has to handle undefined before calling fromYaml.
 */
export function findYamlReader(name: string): YamlReader | undefined {
  return stepsByYamlName.get(name);
}
