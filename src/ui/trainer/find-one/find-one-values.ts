import { getFoundElementSelectors, getTargetSelector } from '../../../find/selectors/index.ts';
import {
  DEFAULT_RELEASE_STEPS,
  deepCopy,
  type FlowItem,
  isHtml5DragDropStep,
  isReleaseStep,
  StepType,
} from '../../../model/steps/index.ts';
import type { FindActionType } from '../../../trainer/store/find-configuration/action-types.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import { invalid } from '../../kit/form.tsx';
import type { SelectOption } from '../../kit/types.ts';
import type { Text } from '../../shell/texts/use-text.ts';
import type { EditedStep } from '../forms/edited-step.ts';
import { PATTERN_INPUT, VARIABLE_INPUT } from '../forms/pattern-or-variable-input.tsx';

/** What an action on an element needs to know. */
export interface ActionInputs {
  inputType: string;
  inputValue: string;
  variable?: VariableRecord | undefined;
  /** The drag is made of the events that pages with HTML5 drag and drop wait for. */
  isHtml5: boolean;
  /** How many moves lead to the place of the release; a text while it is typed. */
  releaseSteps: string;
}

export interface FindOneValues extends ActionInputs {
  actionType: FindActionType;
  /** Picked anew. */
  target?: SelectionTarget | undefined;
}

/** In the user's language. */
export const toActionOptions = (
  types: readonly FindActionType[],
  text: Text,
): (FindActionType & SelectOption)[] =>
  types.map(type => ({
    ...type,
    label: text(`find.one.action.${type.value as string}`, { defaultValue: type.label }),
  }));

export function startingActionInputs(step: EditedStep | undefined): ActionInputs {
  const { variable, inputValue }: Partial<EditedStep> = step ?? {};
  const isOfVariable = Boolean(variable?.name) && step?.stepType === StepType.ENTER_TEXT;
  const moves = (isReleaseStep(step) && step.releaseArgs?.steps) || DEFAULT_RELEASE_STEPS;
  return {
    inputType: isOfVariable ? VARIABLE_INPUT : PATTERN_INPUT,
    inputValue: isOfVariable ? '' : (inputValue ?? ''),
    variable: isOfVariable ? variable : undefined,
    isHtml5: isHtml5DragDropStep(step),
    releaseSteps: String(moves),
  };
}

/** The step's own fields for what it does, in place of those for what it did before. */
export function withAction<Step extends EditedStep>(
  step: Step,
  stepType: string,
  inputs: ActionInputs,
): Step {
  const { inputType, inputValue, variable, isHtml5, releaseSteps } = inputs;
  delete step.inputValue;
  delete step.variable;
  if (stepType === StepType.ENTER_TEXT) {
    if (inputType === VARIABLE_INPUT) step.variable = deepCopy(variable);
    else step.inputValue = inputValue || '';
  }
  if (stepType === StepType.CLICK_HOLD) step.isHtml5 = isHtml5;
  if (stepType === StepType.RELEASE) {
    const { steps: _, ...others } = step.releaseArgs ?? {};
    const moves = !isHtml5 && releaseSteps !== '' ? { steps: Number(releaseSteps) } : {};
    step.releaseArgs = { ...others, isHtml5, ...moves };
  }
  return step;
}

/** A copy of the step with what the form says. */
export function editedStep(step: EditedStep, values: FindOneValues): EditedStep & FlowItem {
  const { actionType, target } = values;
  const copy = deepCopy(step) as EditedStep & FlowItem;
  Object.assign(copy, {
    stepType: actionType.value,
    action: actionType.action,
    listener: actionType.action,
  });
  if (target?.findDescriptor) {
    const { findDescriptor, findOptions, selectorSearchResult } = target;
    Object.assign(copy, { findDescriptor, findOptions, selectorSearchResult });
    // The place was one in the element of before.
    delete copy.place;
    delete copy.releaseArgs?.place;
    delete copy.releaseArgs?.turns;
    delete copy.releaseArgs?.moves;
  }
  const found = getTargetSelector(getFoundElementSelectors(copy.findDescriptor) as never);
  copy.tagName = (found as { tag_name?: string } | undefined)?.tag_name ?? '';
  return withAction(copy, actionType.value, values);
}

type InputErrors = Partial<Record<keyof ActionInputs, string>>;

export function validateActionInputs(stepType: string, inputs: ActionInputs): InputErrors {
  if (stepType === StepType.ENTER_TEXT) {
    const isMissing = inputs.inputType === VARIABLE_INPUT && !inputs.variable;
    return isMissing ? { variable: invalid('required') } : {};
  }
  if (stepType !== StepType.RELEASE || inputs.isHtml5 || inputs.releaseSteps === '') return {};
  const moves = Number(inputs.releaseSteps);
  if (!Number.isInteger(moves)) return { releaseSteps: invalid('trainer:custom.find.number.steps.integer') };
  return moves < 1 ? { releaseSteps: invalid('trainer:custom.find.number.steps.one') } : {};
}
