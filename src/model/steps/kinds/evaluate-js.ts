import { snippetPhrase } from '../../../find/selectors/index.ts';
import {
  fieldsOf,
  isLegacyInlineJavaScriptDescriptor,
  type JavaScriptDescriptor,
  type Phrase,
  say,
} from '../../page/index.ts';
import { BaseStep } from '../base-step.ts';
import { type ConditionalFields, claimPhrase, readConditional, writeConditional } from '../conditional.ts';
import type { ItemWith } from '../flow-item.ts';
import { EvaluateJavaScriptStep, type IfConditionStep, JavaScriptAction } from '../script/index.ts';
import {
  findSnippet,
  isSnippetReusableAndRelevant,
  oneTimeSnippet,
  referToSnippet,
  reusableSnippetId,
  type Snippet,
  type SnippetUse,
  type StepWithSnippet,
  snippetInputVariables,
  updateJavaScriptDescriptorIfReusable,
} from '../snippets.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';

type SnippetStep = EvaluateJavaScriptStep | IfConditionStep;

/** Nothing for a condition that no snippet decides. */
function snippetActionOf(scriptStep: SnippetStep): JavaScriptAction | undefined {
  if (scriptStep instanceof EvaluateJavaScriptStep) return scriptStep.evaluateJsAction;
  const { primaryAction } = scriptStep;
  return primaryAction instanceof JavaScriptAction ? primaryAction : undefined;
}

/** Runs a snippet in the page, for its effects or as the condition of a branch. */
export class EvaluateJSStep extends BaseStep implements ConditionalFields, StepWithSnippet {
  wrapInConditional: boolean;
  wrapInConditionalType: string | undefined;
  javaScript: JavaScriptDescriptor | undefined;
  snippet: Snippet | undefined;

  constructor(
    javaScript?: JavaScriptDescriptor,
    wrapInConditional = false,
    wrapInConditionalType?: string,
    snippet?: Snippet,
  ) {
    super(StepType.EVALUATE_JS);
    this.options = { editable: EvaluateJSStep.isEditable(snippet) };
    this.javaScript = javaScript;
    this.wrapInConditional = wrapInConditional;
    this.wrapInConditionalType = wrapInConditionalType;
    this.snippet = snippet;
  }

  static getStepType(): StepType {
    return StepType.EVALUATE_JS;
  }

  static isEditable(snippet: Snippet | undefined): boolean {
    return Boolean(snippet);
  }

  static generateStepFromVornStep(
    scriptStep: SnippetStep,
    snippetsByInvariantId: Record<string, Snippet> = {},
  ): EvaluateJSStep {
    const { javaScript } = snippetActionOf(scriptStep)!;
    const { wrapInConditional, wrapInConditionalType } = readConditional(scriptStep);
    if (isLegacyInlineJavaScriptDescriptor(javaScript)) {
      return createOneTimeEvaluateJsStep(javaScript.encodedJS, wrapInConditional, wrapInConditionalType);
    }
    const snippet = findSnippet(javaScript, snippetsByInvariantId);
    return createEvaluateJsStep(javaScript, wrapInConditional, wrapInConditionalType, snippet);
  }

  snippetUse(): SnippetUse {
    return { descriptor: this.javaScript, snippet: this.snippet };
  }

  getSnippetInvariantId(): string | undefined {
    return reusableSnippetId(this.javaScript);
  }

  setAsConditional(): void {
    this.wrapInConditional = true;
  }

  setAsConditionalType(type: string): void {
    this.wrapInConditionalType = type;
  }

  override generateZerezuzezo(): string {
    return writeConditional(this, [JavaScriptAction.fromDescriptor(this.javaScript!).toZerezuzezo()]);
  }

  override inputVariables(): string[] | undefined {
    return snippetInputVariables(this);
  }
}

export const isEvaluateJSStep = (step: unknown): step is EvaluateJSStep =>
  fieldsOf(step).stepType === StepType.EVALUATE_JS;

export function createEvaluateJsStep(
  javaScript: JavaScriptDescriptor,
  wrapInConditional?: boolean,
  wrapInConditionalType?: string,
  snippet?: Snippet,
): EvaluateJSStep {
  return new EvaluateJSStep(javaScript, wrapInConditional, wrapInConditionalType, snippet);
}

export function createOneTimeEvaluateJsStep(
  encodedJS: string,
  wrapInConditional?: boolean,
  wrapInConditionalType?: string,
): EvaluateJSStep {
  const snippet = oneTimeSnippet(encodedJS);
  return createEvaluateJsStep({ encodedJS }, wrapInConditional, wrapInConditionalType, snippet);
}

/** The step, bound to the new version of its reusable snippet. */
export function createEvaluateJsStepWithUpdatedReusableSnippet(
  step: EvaluateJSStep,
  snippet: Snippet,
): EvaluateJSStep {
  const { javaScript, wrapInConditional, wrapInConditionalType } = step;
  if (!isSnippetReusableAndRelevant(javaScript, snippet)) return step;
  const descriptor = updateJavaScriptDescriptorIfReusable(javaScript, snippet)!;
  return createEvaluateJsStep(descriptor, wrapInConditional, wrapInConditionalType, snippet);
}

function sentenceOf(step: EvaluateJSStep): Phrase {
  const snippet = snippetPhrase(step.getSnippetInvariantId(), step.snippet);
  return claimPhrase(step, say`${snippet} returns true`, say`<b>Evaluate</b> ${snippet}`);
}

interface ConditionWish {
  wrapNextStepInConditional?: boolean;
  wrapNextStepInConditionalType?: string;
}

function translateEvaluateJSSnippetAction(
  item: ItemWith<Partial<EvaluateJSStep> & ConditionWish>,
): EvaluateJSStep | undefined {
  const { javaScript } = item;
  const isWrapped = item.wrapNextStepInConditional ?? item.wrapInConditional;
  const type = item.wrapNextStepInConditionalType ?? item.wrapInConditionalType;
  // The step itself, edited in other ways than in its code.
  if (javaScript && !item.parameterOverrides) {
    return createEvaluateJsStep(javaScript, isWrapped, type, item.snippet);
  }
  if (!item.snippet) return undefined;
  const { descriptor, snippet } = referToSnippet(item.snippet, item.parameterOverrides);
  return createEvaluateJsStep(descriptor, isWrapped, type, snippet);
}

export const evaluateJsKind = defineKind({
  step: EvaluateJSStep,
  sentence: sentenceOf,
  translators: { 'evaluate-js-snippet': translateEvaluateJSSnippetAction },
  scriptSteps: ['EvaluateJavaScript', 'If', 'ElseIf'],
  rebuild: (scriptStep: SnippetStep, { snippets }) =>
    EvaluateJSStep.generateStepFromVornStep(scriptStep, snippets),
  claims: (scriptStep: SnippetStep) => snippetActionOf(scriptStep) !== undefined,
});
