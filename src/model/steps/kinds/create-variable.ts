import { snippetPhrase } from '../../../find/selectors/index.ts';
import {
  addUserNamespace,
  compactWhitespace,
  escapeZerezuzezoString,
  type FindOptions,
  fieldsOf,
  isMobileFindDescriptor,
  LegacyVariableSource,
  ownMember,
  type Phrase,
  quoted,
  removeUserNamespace,
  type StepFindDescriptor,
  say,
  VariableType,
  variableNamed,
} from '../../page/index.ts';
import { EMPTY_VARIABLE_VALUE_PLACEHOLDER } from '../../page/template/index.ts';
import { findPhrase, valuePhrase } from '../find-phrase.ts';
import type { AnyFind, FlowItem } from '../flow-item.ts';
import { createFindDescriptor } from '../recorded-find.ts';
import {
  CreateVariableMobileStep,
  type GeneratorDescriptor,
  JavaScriptAction,
  type CreateVariableStep as ScriptCreateVariableStep,
  VariableGenerator,
} from '../script/index.ts';
import type { CreateVariableMobileDescriptor } from '../script/mobile-descriptors.ts';
import { attributePhrase } from '../selector-labels.ts';
import {
  findSnippet,
  isSnippetReusableAndRelevant,
  referToSnippet,
  reusableSnippetId,
  type Snippet,
  type SnippetUse,
  type StepWithSnippet,
  snippetInputVariables,
  updateJavaScriptDescriptorIfReusable,
} from '../snippets.ts';
import { defineKind, type Translator } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { fromScriptFind, type RebuildContext, StepWithFindImpl } from '../step-with-find.ts';
import { MAILBOX } from '../trainer-step.ts';
import { type StepVariable, variablesReferencedIn } from '../variable-lookup.ts';
import { NO_SENTENCE } from './plain-step.ts';

/** Everything that differs between the kinds of variables that a step can create. */
interface Creation {
  generator: VariableGenerator;
  source?: LegacyVariableSource;
  value(step: CreateVariableStep): string;
  /** What is kept, up to the variable that keeps it. */
  sentence(step: CreateVariableStep, variable: Phrase): Phrase;
}

const attributeOf = ({ variable }: CreateVariableStep) => escapeZerezuzezoString(variable?.property);
const extraction = (step: CreateVariableStep) =>
  `${step.findDescriptorToZerezuzezo()}.extract_attribute("${attributeOf(step)}")`;

const creations: Record<string, Creation> = {
  [VariableType.GENERATED]: {
    generator: VariableGenerator.PATTERN,
    source: LegacyVariableSource.TEMPLATE,
    value: ({ variable }) => `generate_random_string("${escapeZerezuzezoString(variable?.pattern)}")`,
    sentence: (step, variable) => {
      const format = quoted(compactWhitespace(step.variable?.pattern ?? ''));
      return say`<b>Generate</b> a random string with format ${format} and assign it to ${variable}`;
    },
  },
  [VariableType.ELEMENT_PROPERTY]: {
    generator: VariableGenerator.ATTRIBUTE,
    source: LegacyVariableSource.ELEMENT_PROP,
    value: extraction,
    sentence: (step, variable) => {
      const attribute = attributePhrase(step.variable?.property);
      return say`<b>Extract</b> ${attribute} from ${valuePhrase(step)} and assign it to ${variable}`;
    },
  },
  [VariableType.JAVASCRIPT]: {
    generator: VariableGenerator.JAVASCRIPT,
    source: LegacyVariableSource.JAVASCRIPT,
    value: ({ variable }) => JavaScriptAction.fromDescriptor(variable!.javaScript!).toZerezuzezo(),
    sentence: (step, variable) => {
      const snippet = snippetPhrase(step.getSnippetInvariantId(), step.variable?.snippet);
      return say`<b>Evaluate</b> ${snippet} and assign it to ${variable}`;
    },
  },
  [VariableType.VORN_MAILBOX]: {
    generator: VariableGenerator.EMAIL,
    source: LegacyVariableSource.VORN_MAIL,
    value: () => 'generate_email_address()',
    sentence: (_, variable) =>
      say`<b>Generate</b> a new vorn mailbox email address and assign it to ${variable}`,
  },
  [VariableType.ELEMENT_COUNT]: {
    generator: VariableGenerator.ELEMENT_COUNT,
    source: LegacyVariableSource.ELEMENT_COUNT,
    value: step => `${step.findDescriptorToZerezuzezo()}.count()`,
    sentence: (step, variable) => say`<b>Count</b> ${findPhrase(step)} and assign it to ${variable}`,
  },
  [VariableType.COOKIE]: {
    generator: VariableGenerator.COOKIE_ATTRIBUTE,
    value: extraction,
    sentence: (step, variable) => {
      const { property } = step.variable!;
      const cookie = findPhrase(step);
      return property === 'value'
        ? say`<b>Extract</b> value of ${cookie} and assign it to ${variable}`
        : say`<b>Extract</b> cookie property ${quoted(String(property))} from ${cookie} and assign it to ${variable}`;
    },
  },
};

const creationOf = (step: CreateVariableStep): Creation | undefined =>
  ownMember(creations, step.variable?.variableType ?? '');

/** Keeps a generated, extracted, counted or computed value in a variable of the test. */
export class CreateVariableStep extends StepWithFindImpl implements StepWithSnippet {
  variable: StepVariable | undefined;

  constructor(variable?: StepVariable, findDescriptor?: StepFindDescriptor, findOptions?: FindOptions) {
    super(StepType.CREATE_VARIABLE, findDescriptor, findOptions);
    this.variable = variable;
    this.options = {
      editable: CreateVariableStep.isEditable(variable),
      ...(variable?.variableType === VariableType.VORN_MAILBOX && { feature: MAILBOX }),
    };
  }

  static getStepType(): StepType {
    return StepType.CREATE_VARIABLE;
  }

  static isEditable(variable: StepVariable | undefined): boolean {
    if (!variable) return false;
    return variable.variableType !== VariableType.JAVASCRIPT || Boolean(variable.snippet);
  }

  /** Steps after this one read the variable, so a session that does not know it yet learns of it. */
  static generateStepFromVornStep(
    scriptStep: ScriptCreateVariableStep,
    context: RebuildContext,
  ): CreateVariableStep {
    const { name, generator, find } = scriptStep.toStepDescriptor();
    const variable = readVariable(name, generator, context);
    const { findDescriptor, findOptions } = readFind(find, generator);
    const known = context?.variables;
    if (known && !known[variable.name]) known[variable.name] = { ...variable };
    return new CreateVariableStep(variable, findDescriptor, findOptions);
  }

  snippetUse(): SnippetUse {
    const { variableType, javaScript, snippet }: Partial<StepVariable> = this.variable ?? {};
    return variableType === VariableType.JAVASCRIPT ? { descriptor: javaScript, snippet } : {};
  }

  getSnippetInvariantId(): string | undefined {
    return reusableSnippetId(this.snippetUse().descriptor);
  }

  override generateZerezuzezo(): string {
    const creation = creationOf(this);
    if (!creation) throw new Error('Invalid step; zerezuzezo cannot be generated.');
    return `${creation.value(this)}.as("${escapeZerezuzezoString(this.variable!.humanizedName)}")`;
  }

  /** The step as a mobile test keeps it. */
  generateV2Step(): CreateVariableMobileStep {
    const creation = creationOf(this);
    if (!creation || creation.generator === VariableGenerator.COOKIE_ATTRIBUTE) {
      throw new Error('Invalid variable type in switch; CreateVariableMobileStep cannot be generated.');
    }
    const { pattern, property, javaScript, humanizedName, variableType } = this.variable!;
    const { findDescriptor, findOptions } = this;
    const find =
      variableType === VariableType.ELEMENT_PROPERTY
        ? { findOptions, findTarget: findDescriptor, findType: findDescriptor?.type }
        : variableType === VariableType.ELEMENT_COUNT && findDescriptor;
    const generators: Record<string, object> = {
      [VariableGenerator.PATTERN]: { pattern },
      [VariableGenerator.ATTRIBUTE]: { attribute: property },
      [VariableGenerator.JAVASCRIPT]: { javaScript },
    };
    const step = new CreateVariableMobileStep({
      disabled: this.disabled,
      name: humanizedName,
      generator: { ...generators[creation.generator], type: creation.generator },
      ...(find && { find: find as CreateVariableMobileDescriptor['find'] }),
    });
    if (!this.id) this.generateStepId();
    step.setStepId(this.id!);
    return step;
  }

  override inputVariables(): string[] | undefined {
    switch (this.variable?.variableType) {
      case VariableType.GENERATED:
        return variablesReferencedIn(this.variable.pattern);
      case VariableType.ELEMENT_PROPERTY:
      case VariableType.ELEMENT_COUNT:
        return super.inputVariables();
      case VariableType.JAVASCRIPT:
        return snippetInputVariables(this);
      default:
        return [];
    }
  }
}

export const isCreateVariableStep = (step: unknown): step is CreateVariableStep =>
  fieldsOf(step).getStepType?.() === StepType.CREATE_VARIABLE;

function readVariable(
  givenName: string,
  { type, pattern, attribute, javaScript }: GeneratorDescriptor,
  context: RebuildContext,
): StepVariable {
  const [variableType, { source }] = Object.entries(creations).find(([, kind]) => kind.generator === type)!;
  return {
    name: addUserNamespace(givenName),
    humanizedName: removeUserNamespace(givenName),
    variableType,
    value: EMPTY_VARIABLE_VALUE_PLACEHOLDER,
    ...(source && { source }),
    ...(pattern !== undefined && { pattern }),
    ...(attribute !== undefined && { property: attribute }),
    ...(javaScript && { javaScript, snippet: findSnippet(javaScript, context?.snippets) }),
  };
}

/** The find of a count on a mobile screen stays as the step keeps it; the others take the trainer's form. */
function readFind(
  find: AnyFind,
  { type }: GeneratorDescriptor,
): { findDescriptor?: AnyFind; findOptions?: FindOptions | undefined } {
  if (!find) return {};
  const isMobileCount = type === VariableGenerator.ELEMENT_COUNT && isMobileFindDescriptor(find);
  return isMobileCount || !find.findTarget ? { findDescriptor: find } : fromScriptFind(find);
}

/** The step, bound to the new version of its reusable snippet. */
export function createVariableStepWithUpdatedReusableSnippet(
  step: CreateVariableStep,
  snippet: Snippet,
): CreateVariableStep {
  const { descriptor } = step.snippetUse();
  if (!isSnippetReusableAndRelevant(descriptor, snippet)) return step;
  const javaScript = updateJavaScriptDescriptorIfReusable(descriptor, snippet);
  return new CreateVariableStep({ ...step.variable!, javaScript, snippet });
}

function sentenceOf(step: CreateVariableStep): Phrase {
  const creation = creationOf(step);
  if (!creation) throw new Error(NO_SENTENCE);
  return creation.sentence(step, say`variable ${variableNamed(step.variable!.humanizedName)}`);
}

function withSnippet(variable: StepVariable, item: FlowItem): StepVariable {
  if (variable.variableType !== VariableType.JAVASCRIPT || !item.snippet) return variable;
  const overrides = item.parameterOverrides ?? fieldsOf(variable.javaScript).parameterOverrides;
  const { descriptor, snippet } = referToSnippet(item.snippet, overrides);
  return { ...variable, javaScript: descriptor, snippet };
}

const translateVariable: Translator = (item, store, findOptions) => {
  const { variable } = item;
  if (!variable) return undefined;
  // The element that the value is taken from, as a form saves it.
  const target = variable.target as FlowItem | undefined;
  const findDescriptor = item.findDescriptor ?? (target && createFindDescriptor(target, store));
  return new CreateVariableStep(
    withSnippet(variable, item),
    findDescriptor,
    findOptions ?? target?.findOptions,
  );
};

export const createVariableKind = defineKind({
  step: CreateVariableStep,
  sentence: sentenceOf,
  translators: { 'set-variable': translateVariable },
  scriptSteps: ['CreateVariable', 'CreateVariableMobile'],
});
