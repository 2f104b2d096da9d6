import { isSameTarget, quotedText } from '../../../find/selectors/index.ts';
import {
  buildStepArgumentString,
  type FindDescriptor,
  type FindOptions,
  formatSymbol,
  getVariableNameFromLoneVariablePattern,
  isSamePlace,
  type Part,
  type Phrase,
  type PressPlace,
  placeIn,
  type StepFindDescriptor,
  say,
  variableNamed,
} from '../../page/index.ts';
import { isPasswordField, valuePhrase } from '../find-phrase.ts';
import type { ItemWith } from '../flow-item.ts';
import { createFindDescriptor } from '../recorded-find.ts';
import {
  type EntryArgs,
  entryArgsIn,
  isVornStepV2,
  type EnterTextOnPageStep as ScriptEnterTextOnPageStep,
  VornStepAdapter,
  type VornStepV2,
  writeArgument,
} from '../script/index.ts';
import { defineKind, type Translator } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import type { RebuildContext } from '../step-with-find.ts';
import type { TrainerStep } from '../trainer-step.ts';
import {
  isVornSymbol,
  resolveVariableOrValue,
  resolveVariableValue,
  type StepVariable,
  variablesReferencedIn,
} from '../variable-lookup.ts';
import { ElementStep } from './element-step.ts';
import { isRecordedChoice, selectStepFromItem } from './select.ts';

export class EnterTextStep extends ElementStep implements EntryArgs {
  static override readonly type = StepType.ENTER_TEXT;
  static override readonly refusal = 'Invalid FindDescriptor found for Enter Text Step';

  inputValue: string | undefined;
  /** The variable whose value is entered. */
  variable?: StepVariable | undefined;
  isAnswered?: boolean;
  pauses?: EntryArgs['pauses'];
  place?: PressPlace;
  canBeCollapsed = true;

  constructor(
    findDescriptor?: StepFindDescriptor,
    inputValue?: string,
    variable?: StepVariable,
    findOptions?: FindOptions,
  ) {
    super(findDescriptor, findOptions);
    this.inputValue = inputValue;
    this.variable = variable;
  }

  /** A mobile text entry stays the script step that it is. */
  static override generateStepFromVornStep(
    scriptStep: ScriptEnterTextOnPageStep | VornStepV2,
    context: RebuildContext,
  ): TrainerStep {
    if (isVornStepV2(scriptStep)) return new VornStepAdapter(scriptStep);
    const { findDescriptor, findOptions } = EnterTextStep.getElementFind(scriptStep, context);
    const { value, variable } = maybeGetVariableAndValue(scriptStep.text, context, scriptStep.args[0]);
    const step = new EnterTextStep(findDescriptor, value as string, variable, findOptions);
    return Object.assign(step, scriptStep.how);
  }

  isInsertVariable(): string | undefined {
    return this.variable?.name;
  }

  override generateZerezuzezo(): string {
    const name = this.isInsertVariable();
    const text = writeArgument(name ? formatSymbol(name) : (this.inputValue ?? ''));
    const how = entryArgsIn(this);
    const more = Object.keys(how).length ? `, ${buildStepArgumentString({ params: how })}` : '';
    return `${this.findDescriptorToZerezuzezo()}.enter_text(${text}${more})`;
  }

  override inputVariables(): string[] {
    const name = this.isInsertVariable();
    const read = name ? [name] : variablesReferencedIn(this.inputValue);
    return [...new Set([...variablesReferencedIn(this.findDescriptor), ...read])];
  }

  /** Of two texts typed into one field, the later one stands. A search that is emptied again has been made all the same. */
  isCollapsible(previous: unknown): boolean {
    return (
      previous instanceof EnterTextStep &&
      // Whoever takes hold of a slider elsewhere may pull its other handle.
      (!this.place || isSamePlace(this.place, previous.place)) &&
      (this.inputValue !== '' || !previous.inputValue) &&
      !previous.isInsertVariable() &&
      !this.isInsertVariable() &&
      isSameTarget(previous.findDescriptor as FindDescriptor, this.findDescriptor as FindDescriptor)
    );
  }

  mergePreviousStep(previous: TrainerStep): void {
    Object.assign(this, placeIn(previous));
  }
}

/** What a rebuilt step enters: the value of the variable that its argument names, else the text itself. */
function maybeGetVariableAndValue(
  text: unknown,
  context: RebuildContext,
  firstArgument: unknown = text,
): { value: unknown; variable?: StepVariable | undefined } {
  const name = isVornSymbol(text) ? text.name : getVariableNameFromLoneVariablePattern(text as string);
  if (name === undefined) return { value: text };
  const variable = resolveVariableValue(name, context?.variables);
  if (variable) return { value: variable.value, variable };
  return resolveVariableOrValue(firstArgument, context?.variables);
}

export const variableValue = (name: string | undefined): Phrase =>
  say`the value of ${say`variable ${variableNamed(name)}`}`;

export const entrySentence = (entered: Part, field: Part): Phrase => say`<b>Enter</b> ${entered} in ${field}`;

function sentenceOf(step: EnterTextStep): Phrase {
  const { variable, inputValue = '' } = step;
  const field = valuePhrase(step);
  if (variable?.name) {
    return entrySentence(variableValue(variable.humanizedName), field);
  }
  if (isPasswordField(step)) return say`<b>Enter</b> password in ${field}`;
  return entrySentence(quotedText(inputValue), field);
}

/** One listener reports every change of a field; what was chosen from a list becomes a select step. */
const translateInput: Translator<ItemWith<{ inputValue?: string }>> = (item, store, findOptions) => {
  const findDescriptor = createFindDescriptor(item, store);
  if (isRecordedChoice(item, findDescriptor)) return selectStepFromItem(item, findDescriptor, findOptions);
  const step = new EnterTextStep(findDescriptor, item.inputValue, item.variable, findOptions);
  return Object.assign(step, entryArgsIn(item));
};

export const enterTextKind = defineKind({
  step: EnterTextStep,
  sentence: sentenceOf,
  translators: { input: translateInput },
  scriptSteps: ['EnterTextOnPage'],
});
