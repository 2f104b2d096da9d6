import {
  type FindDescriptor,
  fieldsOf,
  findIsWaitUntil,
  isMobileFindDescriptor,
  VornSymbol,
} from '../../page/index.ts';
import type { ScriptFind } from '../find-text.ts';
import type { VornAction } from './action.ts';
import {
  type AIPrompt,
  ConditionAction,
  getAssertionConditionFieldFromDescriptor,
  getOptionalComparatorValue,
  getOptionalConditionOptions,
  isAIPromptCondition,
} from './condition-action.ts';
import type { DescriptorToActionMap, ValueCheckDescriptor } from './descriptors.ts';
import { ExtractAction } from './extract-action.ts';
import { FindAction, MobileFindAction } from './find-action.ts';
import { distinctStrings, type ScriptRecord } from './script-values.ts';
import {
  CountAction,
  convertGetVariableDescriptorToYaml,
  GetUrlAction,
  GetVariableValue,
  GetViewportAction,
  isGetCurrentLocationDescriptor,
  isGetVariableDescriptor,
  isGetViewportDescriptor,
} from './value-actions.ts';
import { ConditionType } from './vocabulary.ts';

/** The action that gives the value which a condition judges. */
export type ValueAction = FindAction | MobileFindAction | GetUrlAction | GetVariableValue | GetViewportAction;

const valueActions = [FindAction, MobileFindAction, GetUrlAction, GetVariableValue, GetViewportAction];

/** A value and what it has to be: what assertions and conditional steps have in common. */
export interface ValueCheck {
  readonly primaryAction: ValueAction;
  readonly extractAction?: ExtractAction;
  readonly countAction?: CountAction;
  readonly conditionAction: ConditionAction;
  readonly aiPrompt?: AIPrompt;
  /** The comparator. */
  readonly assertionType: string | undefined;
  /** The expected value of a comparison. */
  readonly assertionValue: unknown;
  /** The step waits for its element to appear as described. */
  readonly isWaitUntilStep: boolean;
}

export function readValueCheck(actions: readonly VornAction[]): ValueCheck {
  const [first, second, third] = actions;
  const primaryAction = readPrimaryAction(first);
  const narrowing = actions.length === 3 ? second : undefined;
  const condition = narrowing ? third : first instanceof ConditionAction ? first : second;
  if (!(condition instanceof ConditionAction)) {
    throw new Error(`Expected a condition but got: ${condition?.name ?? 'nothing'}`);
  }
  if (narrowing && !(narrowing instanceof CountAction || narrowing instanceof ExtractAction)) {
    throw new Error(`Expected an extraction but got: ${narrowing.name}`);
  }
  const { conditionDescriptor } = condition;
  return {
    primaryAction,
    ...(narrowing instanceof ExtractAction && { extractAction: narrowing }),
    ...(narrowing instanceof CountAction && { countAction: narrowing }),
    conditionAction: condition,
    ...(isAIPromptCondition(conditionDescriptor) && { aiPrompt: readAIPrompt(conditionDescriptor) }),
    assertionType: getAssertionConditionFieldFromDescriptor(conditionDescriptor),
    assertionValue: getOptionalComparatorValue(conditionDescriptor),
    isWaitUntilStep: conditionDescriptor.conditionType === ConditionType.Presence && waits(primaryAction),
  };
}

function readPrimaryAction(action: VornAction | undefined): ValueAction {
  if (valueActions.some(kind => action instanceof kind)) return action as ValueAction;
  if (action instanceof ConditionAction && isAIPromptCondition(action.conditionDescriptor)) {
    return new GetViewportAction();
  }
  const expected = 'FindAction|MobileFindAction|GetUrlAction|GetVariableValue';
  throw new Error(`Unexpected action type. Expected ${expected} but got: ${action?.constructor.name}`);
}

function readAIPrompt({ userPrompt, metaPrompt, criteria }: AIPrompt): AIPrompt {
  return { userPrompt, ...(metaPrompt && { metaPrompt }), ...(criteria && { criteria }) };
}

function waits(action: ValueAction): boolean {
  if (!(action instanceof FindAction)) return false;
  const { findTarget, findOptions } = action.find;
  return (
    Boolean(fieldsOf(findTarget).selector) &&
    findIsWaitUntil({ ...(findTarget as FindDescriptor), ...(findOptions && { findOptions }) })
  );
}

/** The calls before the verb, joined; the viewport needs none. */
export function writeValueCheck(check: ValueCheck): string {
  const { primaryAction, countAction, extractAction, conditionAction } = check;
  if (primaryAction instanceof MobileFindAction) throw new Error('Mobile steps do not generate zerezuzezo');
  return [primaryAction, countAction ?? extractAction, conditionAction]
    .map(action => action?.toZerezuzezo())
    .filter(Boolean)
    .join('.');
}

export function getValueCheckVariables(check: ValueCheck): string[] {
  const { primaryAction, countAction, conditionAction, extractAction } = check;
  const actions = [primaryAction, countAction, conditionAction, extractAction];
  return distinctStrings(actions.flatMap(action => action?.getInputVariables() ?? []));
}

export function describeValueCheck(check: ValueCheck): ValueCheckDescriptor {
  const { primaryAction, extractAction, countAction, conditionAction } = check;
  const find = primaryAction.toDescriptor();
  const { conditionDescriptor } = conditionAction;
  const descriptorToActionMap: DescriptorToActionMap = new Map<object, VornAction>([
    [find, primaryAction],
    [conditionDescriptor, conditionAction],
  ]);
  if (extractAction) descriptorToActionMap.set(extractAction.extractDescriptor, extractAction);
  if (countAction) descriptorToActionMap.set(countAction.countDescriptor, countAction);
  return {
    find,
    ...(extractAction && { extractDescriptor: extractAction.extractDescriptor }),
    conditionDescriptor,
    ...(countAction && { countDescriptor: countAction.countDescriptor }),
    descriptorToActionMap,
  };
}

export function valueCheckToYaml(check: ValueCheck): ScriptRecord {
  const { primaryAction, extractAction, countAction, conditionAction, assertionValue } = check;
  const target = primaryAction.toDescriptor();
  return {
    ...(extractAction && {
      attribute: extractAction.extractionAttribute,
      extractType: ExtractAction.zerezuzezoToYamlType[extractAction.extractionType],
    }),
    ...(countAction && { attribute: 'count' }),
    assertionType: check.assertionType,
    assertionValue: assertionValue instanceof VornSymbol ? assertionValue.toString() : assertionValue,
    aiPrompt: check.aiPrompt,
    target: isGetVariableDescriptor(target) ? convertGetVariableDescriptorToYaml(target) : target,
    conditionOptions: conditionAction.hasOptionsAtInstantiation
      ? getOptionalConditionOptions(conditionAction.conditionDescriptor)
      : undefined,
  };
}

/** The actions of a value check from the members that `valueCheckToYaml` writes. */
export function valueCheckFromYaml(members: ScriptRecord): VornAction[] {
  const condition = readCondition(members);
  const { target } = members;
  return isGetViewportDescriptor(target)
    ? [condition]
    : [readTarget(target), ...readNarrowing(members), condition];
}

function readTarget(target: unknown): VornAction {
  if (isGetCurrentLocationDescriptor(target)) return new GetUrlAction();
  if (isGetVariableDescriptor(target)) return new GetVariableValue('get_variable_value', [target.variable]);
  if (isMobileFindDescriptor(target)) return MobileFindAction.fromDescriptor(target);
  return FindAction.fromDescriptor(target as ScriptFind);
}

function readNarrowing({ attribute, extractType }: ScriptRecord): VornAction[] {
  if (extractType) return [ExtractAction.fromYaml(attribute, extractType)];
  return attribute === 'count' ? [new CountAction()] : [];
}

function readCondition({ assertionType, assertionValue = '', aiPrompt, conditionOptions }: ScriptRecord) {
  const options = conditionOptions ? [conditionOptions] : [];
  if (aiPrompt) return new ConditionAction('evaluate_ai_prompt', [aiPrompt.userPrompt, aiPrompt]);
  if (assertionType === undefined) return new ConditionAction('evaluate_condition', []);
  if (assertionType === 'present' || assertionType === 'not_present') {
    return new ConditionAction('evaluate_presence', [assertionType, ...options]);
  }
  return new ConditionAction('evaluate_condition', [assertionType, assertionValue, ...options]);
}
