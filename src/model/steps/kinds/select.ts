import { getTargetSelector, ordinalPhrase } from '../../../find/selectors/index.ts';
import {
  compactWhitespace,
  type ElementSelector,
  escapeZerezuzezoString,
  type FindOptions,
  flattenVariables,
  getIntegerFromString,
  getVariableNameFromLoneVariablePattern,
  type Phrase,
  quoted,
  removeUserNamespace,
  type StepFindDescriptor,
  say,
  uuidV4,
  variableNamed,
} from '../../page/index.ts';
import { EMPTY_VARIABLE_VALUE_PLACEHOLDER, safelyGeneratePatternPreview } from '../../page/template/index.ts';
import { findPhrase } from '../find-phrase.ts';
import type { ItemWith } from '../flow-item.ts';
import type { SelectStep as ScriptSelectStep, SelectOptions } from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import type { RebuildContext } from '../step-with-find.ts';
import { type StepVariable, variablesReferencedIn } from '../variable-lookup.ts';
import { ElementStep } from './element-step.ts';

/** The chosen option. A recorded choice carries all that is known of it, an edited one what the user named. */
export type SelectionSelector = SelectOptions;

export type SelectOptionType = 'exact' | 'any';

const choiceAttributes = ['position', 'index', 'value', 'text'] as const;
type ChoiceAttribute = (typeof choiceAttributes)[number];

export class SelectStep extends ElementStep {
  static override readonly type = StepType.SELECT;
  static override readonly refusal = 'No FindDescriptor found for Select Step';

  selectionSelector: SelectionSelector;
  selectOptionType: SelectOptionType;
  /** The variable whose value is chosen. */
  variable?: StepVariable | undefined;
  /** The choice holds a template expression. */
  isPattern?: boolean | undefined;
  /** Set for what was chosen by key. */
  canBeCollapsed?: boolean;

  constructor(
    findDescriptor?: StepFindDescriptor,
    selectionSelector: SelectionSelector = {},
    selectOptionType: SelectOptionType = 'exact',
    findOptions?: FindOptions,
    variable?: StepVariable,
    isPattern?: boolean,
  ) {
    super(findDescriptor, findOptions);
    this.selectionSelector = selectionSelector;
    this.selectOptionType = selectOptionType;
    this.variable = variable;
    this.isPattern = isPattern;
  }

  static override generateStepFromVornStep(
    scriptStep: ScriptSelectStep,
    context: RebuildContext,
  ): SelectStep {
    const { selectOptions, selectOptionType } = scriptStep;
    const attribute = getSpecifiedAttribute(selectOptions, selectOptionType);
    const { variable, isPattern } = readChoice(attribute && selectOptions[attribute], context);
    const { findDescriptor, findOptions } = SelectStep.getElementFind(scriptStep, context);
    return new SelectStep(findDescriptor, selectOptions, selectOptionType, findOptions, variable, isPattern);
  }

  getSelectionSelectorText(): string {
    const entries = Object.entries(this.selectionSelector)
      .filter(([, value]) => value !== undefined)
      .sort(([a], [b]) => (a < b ? -1 : 1))
      .map(([key, value]) => {
        return `${key}: ${typeof value === 'string' ? `"${escapeZerezuzezoString(value)}"` : value}`;
      });
    return `{${entries.join(', ')}}`;
  }

  override generateZerezuzezo(): string {
    const choice = `${this.getSelectionSelectorText()}, "${this.selectOptionType}"`;
    return `${this.findDescriptorToZerezuzezo()}.select(${choice})`;
  }

  override inputVariables(): string[] {
    return variablesReferencedIn(this.findDescriptor, this.selectionSelector);
  }

  /** Whoever walks through a list with the arrows means the option at the end of the way. */
  isCollapsible(previous: unknown): boolean {
    return (
      previous instanceof SelectStep &&
      previous.selectOptionType === 'exact' &&
      !previous.variable &&
      !previous.isPattern &&
      // The page may answer each option.
      previous.getTargetElementSelector()?.xpath === this.getTargetElementSelector()?.xpath
    );
  }

  mergePreviousStep(_previous: SelectStep): void {}
}

/** Which attribute of the selector says what is chosen. */
function getSpecifiedAttribute(
  selector: SelectionSelector,
  type: SelectOptionType = 'exact',
): ChoiceAttribute | undefined {
  if (selector.index === -1) return 'index';
  if (selector.value) return 'value';
  if (selector.text) return 'text';
  const given = choiceAttributes.find(attribute => selector[attribute] != null);
  if (given || type === 'any') return given;
  throw new Error(`Selector missing expected attribute. [${JSON.stringify(selector)}]`);
}

/** A variable that the session does not know yet is added to it, so that its step can be edited. */
function readChoice(
  value: unknown,
  { variables }: RebuildContext,
): { variable?: StepVariable | undefined; isPattern?: boolean | undefined } {
  if (typeof value !== 'string') return {};
  const name = getVariableNameFromLoneVariablePattern(value);
  if (name === undefined) return { isPattern: safelyGeneratePatternPreview(value, variables) !== value };
  const known = flattenVariables(variables);
  if (Object.hasOwn(known, name)) return { variable: known[name] as StepVariable };
  if (name.startsWith('user.')) {
    variables[name] = {
      name,
      humanizedName: removeUserNamespace(name),
      value: EMPTY_VARIABLE_VALUE_PLACEHOLDER,
    };
  }
  return {};
}

function sentenceOf(step: SelectStep): Phrase {
  const list = findPhrase(step);
  if (step.selectOptionType === 'any') return say`<b>Select</b> any option from ${list}`;
  const { selectionSelector: selector, variable, isPattern } = step;
  const attribute = getSpecifiedAttribute(selector, step.selectOptionType);
  const chosen = variable && say`variable ${variableNamed(variable.humanizedName)}`;
  switch (attribute) {
    case 'position': {
      if (chosen) {
        return say`<b>Select</b> the option from ${list} whose position equals the value of the ${chosen}`;
      }
      if (isPattern) {
        const pattern = quoted(String(selector.position));
        return say`<b>Select</b> the option from ${list} whose position equals the value of ${pattern}`;
      }
      const position = getIntegerFromString(selector.position);
      if (position === 0) return say`<b>Clear</b> the selected value from ${list}`;
      if (position === null) return say`<b>Select</b> option from ${list}`;
      return say`<b>Select</b> the ${ordinalPhrase(position)} option from ${list}`;
    }
    case 'index':
      return selector.index === -1
        ? say`<b>Clear</b> the selected value from ${list}`
        : say`<b>Select</b> the option from ${list} position equals the value of ${quoted(String(selector.index! + 1))}`;
    default: {
      if (chosen) return say`<b>Select</b> the option from ${list} using ${say`the ${chosen}`}`;
      // A recorded choice also knows what people read in the list.
      const shown = !isPattern && attribute === 'value' && selector.text;
      const option = quoted(compactWhitespace(String(shown || selector[attribute!])));
      return isPattern
        ? say`<b>Select</b> the option from ${list} using ${option}`
        : say`<b>Select</b> ${option} from ${list}`;
    }
  }
}

/** Whether a changed field is a list from which an option was chosen. */
type ChosenItem = ItemWith<
  Partial<SelectStep> & {
    selectedIndex?: number;
    selectedText?: string;
    inputValue?: string;
    isPressed?: boolean;
    isByKey?: boolean;
  }
>;

export function isRecordedChoice(item: ChosenItem, findDescriptor: { selector?: ElementSelector }): boolean {
  const target: ElementSelector | undefined =
    findDescriptor.selector ?? getTargetSelector(item.elementSelectors);
  return (
    target?.tag_name?.toLowerCase() === 'select' ||
    item.selectOptionType === 'any' ||
    item.selectOptionType === 'exact'
  );
}

export function selectStepFromItem(
  item: ChosenItem,
  findDescriptor: StepFindDescriptor,
  findOptions: FindOptions | undefined,
): SelectStep {
  const choice: SelectionSelector = item.selectionSelector ?? {
    index: item.selectedIndex,
    value: item.inputValue,
    text: item.selectedText,
    ...(item.isPressed && { isPressed: true }),
    selector_type: 'select',
    uuid: uuidV4(),
  };
  const { selectOptionType, variable, isPattern, isByKey } = item;
  const step = new SelectStep(findDescriptor, choice, selectOptionType, findOptions, variable, isPattern);
  return isByKey ? Object.assign(step, { canBeCollapsed: true }) : step;
}

export const selectKind = defineKind({
  step: SelectStep,
  sentence: sentenceOf,
  // The same listener reports what is typed into fields.
  listener: 'input',
  scriptSteps: ['Select'],
});
