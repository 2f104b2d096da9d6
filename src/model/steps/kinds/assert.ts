import {
  escapeZerezuzezoString,
  type FindOptions,
  isMobileFindCustomDescriptor,
  isMobileFindDescriptor,
  isMobileFindSpecification,
  isWebViewFindElementDescriptor,
  type Phrase,
  RollbarUtil,
  type StepFindDescriptor,
  say,
} from '../../page/index.ts';
import { bareQuotes, pickPrompt, writePrompt } from '../ai-prompt.ts';
import {
  type ComparisonFields,
  comparisonPhrase,
  expectedPhrase,
  generateAssertionOptionsArgument,
  generateConditionOptionsArgument,
  generateEvaluateArguments,
  getAssertionZerezuzezoText,
  isPresence,
  parseAssertionExpectedValue,
  readComparison,
  withOptions,
} from '../comparison.ts';
import { type ConditionalFields, claimPhrase, readConditional, writeConditional } from '../conditional.ts';
import { assertionTextForComparison, type FailedExpectation, getExpectedValue } from '../expected-value.ts';
import { findPhrase, valuePhrase, waitPhrase } from '../find-phrase.ts';
import type { ScriptFind } from '../find-text.ts';
import type { AnyFind, ItemWith } from '../flow-item.ts';
import { createFindDescriptor } from '../recorded-find.ts';
import {
  type AIPrompt,
  AssertionConditionField,
  type CheckStep,
  ConditionType,
  ExtractType,
  GetVariableValue,
  isExtractType,
  isGetCurrentLocationDescriptor,
  isGetViewportDescriptor,
  JavaScriptAction,
  parseZereZuzezoIntoV2Step,
  type VornStepV2,
} from '../script/index.ts';
import { attributePhrase } from '../selector-labels.ts';
import { defineKind, type Translator } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { fromScriptFind, type RebuildContext, StepWithFindImpl } from '../step-with-find.ts';
import { MAILBOX } from '../trainer-step.ts';
import {
  isVornSymbol,
  resolveVariableValue,
  type StepVariable,
  type StepVariables,
  variablesReferencedIn,
} from '../variable-lookup.ts';

type SelectionType = 'element' | 'cookie' | 'email' | 'location' | 'viewport' | 'variable';

export interface AssertOptions extends Omit<ComparisonFields, 'expectedValue'>, ConditionalFields {
  selectionType?: SelectionType | undefined;
  expectedValue?: unknown;
  /** The attribute, property or CSS property that is read, or "count". */
  elementAttrProp?: string | undefined;
  extractionType?: string | undefined;
  findOptions?: FindOptions | undefined;
  aiPrompt?: Partial<AIPrompt> | undefined;
}

/** Checks what a test can observe, or opens a branch when the check holds. */
export class AssertStep extends StepWithFindImpl implements ComparisonFields, ConditionalFields {
  assertionType: string | undefined;
  assertionTarget: string | undefined;
  caseInsensitive: boolean | undefined;
  onFailure: string | undefined;
  elementScreenshot: boolean;
  expectedValue: string | undefined;
  extractionType: string;
  selectionType: SelectionType | undefined;
  variable: StepVariable | undefined;
  wrapInConditional: boolean | undefined;
  wrapInConditionalType: string | undefined;
  elementAttrProp: string;
  aiPrompt?: Partial<AIPrompt> | undefined;

  constructor(findDescriptor?: StepFindDescriptor, options: AssertOptions = {}) {
    super(StepType.ASSERTION, findDescriptor, options.findOptions);
    const { aiPrompt, selectionType } = options;
    this.assertionType = options.assertionType ?? (aiPrompt && AssertionConditionField.AIPrompt);
    this.assertionTarget = options.assertionTarget;
    this.caseInsensitive = options.caseInsensitive;
    this.onFailure = options.onFailure;
    this.elementScreenshot = Boolean(options.elementScreenshot);
    this.expectedValue = parseAssertionExpectedValue(options.expectedValue);
    this.extractionType = options.extractionType ?? ExtractType.EXTRACT_ATTRIBUTE;
    this.selectionType = selectionType;
    this.variable = options.variable;
    this.wrapInConditional = options.wrapInConditional;
    this.wrapInConditionalType = options.wrapInConditionalType;
    this.elementAttrProp = options.elementAttrProp || 'innerText';
    if (aiPrompt && this.extractionType === ExtractType.EXTRACT_PROMPT) {
      const { metaPrompt, userPrompt, criteria } = aiPrompt;
      this.aiPrompt = { metaPrompt: bareQuotes(metaPrompt), userPrompt: bareQuotes(userPrompt), criteria };
    }
    this.options = {
      editable: true,
      ...(selectionType === 'cookie' && { executionContext: 'background' }),
      ...(selectionType === 'email' && { feature: MAILBOX }),
    };
  }

  static getStepType(): StepType {
    return StepType.ASSERTION;
  }

  static generateStepFromVornStep(scriptStep: CheckStep, context: RebuildContext): AssertStep {
    const { findDescriptor, findOptions } = readTarget(scriptStep.primaryAction.toDescriptor());
    const variable = maybeExtractVariableInfo(scriptStep, context?.variables);
    return new AssertStep(findDescriptor, {
      ...readComparison(scriptStep),
      ...readConditional(scriptStep),
      ...(variable && { variable, assertionTarget: 'variable' }),
      selectionType: selectionTypes[findDescriptor.type] ?? 'element',
      elementAttrProp: scriptStep.countAction ? 'count' : scriptStep.extractAction?.extractionAttribute,
      extractionType: getExtractionType(scriptStep),
      findOptions,
      aiPrompt: scriptStep.aiPrompt,
    });
  }

  override generateZerezuzezo(): string {
    const calls = [this.findDescriptorToZerezuzezo(), this.generateCondition()];
    return writeConditional(this, calls, `assert(${generateAssertionOptionsArgument(this)})`);
  }

  private generateCondition(): string {
    const isPrompt = this.assertionType === AssertionConditionField.AIPrompt;
    if (isPrompt || this.extractionType === ExtractType.EXTRACT_PROMPT) return writePrompt(this.aiPrompt);
    if (isPresence(this.assertionType)) return `evaluate_presence("${this.assertionType}")`;
    let expected = generateEvaluateArguments(this);
    if (!expected) {
      RollbarUtil.error('Attempt to save zerezuzezo of evaluate_condition without argument');
      expected = ', ""';
    }
    const comparator = getAssertionZerezuzezoText(this.assertionType);
    return `${this.generateExtraction()}.evaluate_condition("${comparator}"${expected}${generateConditionOptionsArgument(this)})`;
  }

  private generateExtraction(): string {
    const attribute = `"${escapeZerezuzezoString(this.elementAttrProp)}"`;
    if (this.selectionType === 'email') return `extract_email_attribute(${attribute})`;
    if (this.elementAttrProp === 'count') return 'count()';
    return this.extractionType === ExtractType.EXTRACT_CSS_PROPERTIES
      ? `extract_attribute(${attribute}, {extraction_type: "css"})`
      : `extract_attribute(${attribute})`;
  }

  /** The assertion on an element of an app as a mobile test keeps it. */
  generateV2Step(): VornStepV2 {
    const { findDescriptor, findOptions } = this;
    const find = isMobileFindSpecification(findDescriptor)
      ? { findType: findDescriptor.type, findTarget: findDescriptor, ...(findOptions && { findOptions }) }
      : findDescriptor;
    if (!isMobileFindDescriptor(find))
      throw new Error('Only assertions on elements of an app are mobile steps.');
    const calls = writeConditional(
      this,
      [this.generateCondition()],
      `assert(${generateAssertionOptionsArgument(this)})`,
    );
    const step = parseZereZuzezoIntoV2Step(calls, find);
    if (!this.id) this.generateStepId();
    step.setStepId(this.id!);
    if (this.disabled) step.setDisabled(true);
    return step;
  }

  override inputVariables(): string[] {
    const names = variablesReferencedIn(this.findDescriptor, this.expectedValue, this.aiPrompt);
    if (this.assertionTarget === 'variable' && this.variable?.name) names.push(this.variable.name);
    return [...new Set(names)];
  }

  getExpectedValue(variables: StepVariables, truncate = true): string | undefined | FailedExpectation {
    return getExpectedValue(this, variables, truncate);
  }

  assertionTextForComparison(variables: StepVariables): unknown {
    return assertionTextForComparison(this, variables);
  }

  getTargetObjectAttributeValue(target: Record<string, unknown> | undefined): unknown {
    return target?.[this.elementAttrProp];
  }
}

const selectionTypes: Record<string, SelectionType> = {
  cookie: 'cookie',
  email: 'email',
  location: 'location',
  viewport: 'viewport',
};

function readTarget(target: unknown): { findDescriptor: AnyFind; findOptions?: FindOptions | undefined } {
  if (isGetViewportDescriptor(target)) return { findDescriptor: { type: 'viewport' } };
  if (isGetCurrentLocationDescriptor(target)) return { findDescriptor: { type: 'location' } };
  if (isWebViewFindElementDescriptor(target) || isMobileFindCustomDescriptor(target)) {
    return { findDescriptor: target, findOptions: target.findOptions };
  }
  return fromScriptFind(target as ScriptFind);
}

function getExtractionType(scriptStep: CheckStep): string {
  const isPrompt = scriptStep.conditionAction?.conditionDescriptor?.conditionType === ConditionType.AIPrompt;
  if (scriptStep.aiPrompt || isPrompt) return ExtractType.EXTRACT_PROMPT;
  const type = scriptStep.extractAction?.extractionType;
  return isExtractType(type) ? type : ExtractType.EXTRACT_ATTRIBUTE;
}

/** The variable whose value is checked, else the one whose value is expected. */
export function maybeExtractVariableInfo(
  scriptStep: CheckStep,
  variables: StepVariables | undefined,
): StepVariable | undefined {
  const { primaryAction } = scriptStep;
  if (primaryAction instanceof GetVariableValue) {
    const checked = primaryAction.variable;
    const name = checked.tokens.join('.');
    return resolveVariableValue(checked.name, variables) ?? { name, humanizedName: name };
  }
  const expected = scriptStep.assertionValue;
  return isVornSymbol(expected) ? resolveVariableValue(expected.name, variables) : undefined;
}

export const isMobileWebViewAssertStep = (step: unknown): step is AssertStep =>
  step instanceof AssertStep && isWebViewFindElementDescriptor(step.findDescriptor);

/** An assertion on an element that the app itself shows, not a page inside it. */
export const isMobileFindAssertStep = (step: unknown): step is AssertStep =>
  step instanceof AssertStep &&
  !isWebViewFindElementDescriptor(step.findDescriptor) &&
  (isMobileFindSpecification(step.findDescriptor) || isMobileFindDescriptor(step.findDescriptor));

function sentenceOf(step: AssertStep): Phrase {
  const { assertionType, aiPrompt } = step;
  const element = findPhrase(step);
  if (assertionType === 'present') {
    const wait = waitPhrase(step);
    const check = wait ? say`<b>Wait</b> ${wait}` : say`<b>Assert</b> presence of ${element}`;
    return claimPhrase(step, say`${element} is present`, check);
  }
  if (assertionType === 'not_present') {
    return claimPhrase(step, say`${element} is absent`, say`<b>Assert</b> absence of ${element}`);
  }
  const isPrompt = assertionType === AssertionConditionField.AIPrompt || assertionType === undefined;
  return isPrompt || aiPrompt?.userPrompt ? promptSentence(step) : valueSentence(step);
}

function promptSentence(step: AssertStep): Phrase {
  const prompt = bareQuotes(step.aiPrompt?.userPrompt)?.replaceAll('\n', ' ');
  const check = prompt ? say`<b>GenAI Assert</b>: ${prompt}` : say`<b>GenAI</b> assertion`;
  return claimPhrase(step, check, check);
}

function valueSentence(step: AssertStep): Phrase {
  const { elementAttrProp, findDescriptor, assertionType } = step;
  const isCount = findDescriptor?.type === 'find_all' && elementAttrProp === 'count';
  // Of a link it is where that leads.
  const isAddress = findDescriptor?.type === 'location' && elementAttrProp === 'href';
  const attribute = isCount ? say`count` : isAddress ? say`whole address` : attributePhrase(elementAttrProp);
  const read = say`${attribute} of ${valuePhrase(step)}`;
  const claim = comparisonPhrase(read, assertionType, expectedPhrase(step));
  return claimPhrase(step, withOptions(claim, step));
}

/** What every form's assertion has in common. */
function assertionOptions(
  item: ItemWith<{ assertedAttrProp?: string }>,
  selectionType: SelectionType,
): AssertOptions {
  const { assertion = {} } = item;
  return {
    selectionType,
    assertionType: assertion.type,
    assertionTarget: assertion.target,
    caseInsensitive: assertion.caseInsensitive,
    onFailure: assertion.onFailure,
    elementScreenshot: assertion.elementScreenshot,
    elementAttrProp: item.assertedAttrProp,
    expectedValue: item.expectedValue,
    variable: item.variable,
    wrapInConditional: assertion.wrapInConditional,
    wrapInConditionalType: assertion.wrapInConditionalType,
  };
}

function editedAssertion(item: ItemWith<Partial<AIPrompt> & { aiPrompt?: Partial<AIPrompt> }>): AssertStep {
  const { userPrompt, metaPrompt, criteria, aiPrompt } = item;
  const isPrompted = userPrompt || metaPrompt;
  return new AssertStep(item.findDescriptor, {
    ...(item as AssertOptions),
    aiPrompt: isPrompted ? { userPrompt, metaPrompt, criteria: criteria ?? aiPrompt?.criteria } : aiPrompt,
  });
}

const translateSelection: Translator = (item, store, findOptions) => {
  const { assertion, findDescriptor } = item;
  if (item.stepType) return editedAssertion(item);
  if (findDescriptor?.type === 'viewport') {
    return new AssertStep(
      { type: 'viewport' },
      {
        selectionType: 'viewport',
        assertionType: AssertionConditionField.AIPrompt,
        extractionType: ExtractType.EXTRACT_PROMPT,
        assertionTarget: assertion?.target,
        onFailure: assertion?.onFailure,
        wrapInConditional: assertion?.wrapInConditional,
        wrapInConditionalType: assertion?.wrapInConditionalType,
        aiPrompt: pickPrompt(assertion),
      },
    );
  }
  if (!assertion) return undefined;
  const { extractionType } = assertion;
  return new AssertStep(createFindDescriptor(item, store), {
    ...assertionOptions(item, 'element'),
    extractionType: extractionType === 'html' ? ExtractType.EXTRACT_ATTRIBUTE : extractionType,
    expectedValue: item.expectedValue ?? item.expectedText,
    findOptions,
    aiPrompt: pickPrompt(assertion),
  });
};

export const assertKind = defineKind({
  step: AssertStep,
  sentence: sentenceOf,
  translators: {
    'mouse-select': translateSelection,
    location: item => new AssertStep({ type: 'location', url: item.url }, assertionOptions(item, 'location')),
    'assert-cookie': item => new AssertStep(item.findDescriptor, assertionOptions(item, 'cookie')),
    'assert-email': item => new AssertStep(item.findDescriptor, assertionOptions(item, 'email')),
  },
  scriptSteps: ['Assert', 'If', 'ElseIf'],
  claims: ({ primaryAction }: CheckStep) =>
    !(primaryAction instanceof GetVariableValue || primaryAction instanceof JavaScriptAction),
});
