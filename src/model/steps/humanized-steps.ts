import {
  createPatternHumanizer,
  inEnglish,
  messageOf,
  type Phrase,
  phraseOf,
  readZerezuzezoString,
  say,
  withReferences,
} from '../page/index.ts';
import { type Flow, isAutoLoginFlow } from './flow.ts';
import { FlowValidation } from './flow-validation.ts';
import { isStepWithReusableFlow } from './kinds/execute-flow.ts';
import { NO_SENTENCE } from './kinds/plain-step.ts';
import { sentenceOfStep } from './kinds.ts';
import type { StepIndex } from './step-index.ts';
import type { StepType } from './step-type.ts';
import type { TrainerStep } from './trainer-step.ts';
import type { StepVariables } from './variable-lookup.ts';

/** What a validator has to say about a step. */
export interface StepValidationEntry {
  /** In English, and in parts. */
  humanized: string;
  said: Phrase;
}

/** A step as the step list shows it. */
export interface HumanizedStep {
  /** The step's sentence. */
  step: string | undefined;
  /** The same in parts, from which it is drawn and said in other languages. */
  said: Phrase | undefined;
  stepType: StepType;
  stepIndex: StepIndex;
  /** The index as people count: "1.3" for [0, 2]. */
  visibleIndex: string;
  isDisabledStep: boolean;
  isExpanded: boolean;
  isAutoLoginFlow: boolean;
  collapsed: boolean;
  flowId?: string | undefined;
  flowInstanceId?: string | undefined;
  flowInvariantId?: string | undefined;
  userDescription?: string | undefined;
  validation: StepValidationEntry[];
  assertionType?: string | undefined;
}

/** A step that lacks something is still told of, so that the user can find and mend it; `fault` says what it lacks. */
function tellStep(step: TrainerStep): { said: Phrase | undefined; fault?: Phrase } {
  try {
    return { said: sentenceOfStep(step) };
  } catch (error) {
    const kind = step.stepType.replaceAll(/[-_]/g, ' ');
    return { said: say`<b>Incomplete</b> step: ${kind}`, fault: faultOf(messageOf(error)) };
  }
}

const faultOf = (message: string): Phrase => (message === NO_SENTENCE ? phraseOf(message) : say`${message}`);

/** The sentence alone, whatever the step lacks. */
export function describeStep(step: TrainerStep, variables?: StepVariables): string | undefined {
  const { said } = tellStep(step);
  return said && inEnglish(variables ? withReferences(said, createPatternHumanizer(variables)) : said);
}

function humanizeStep(
  step: TrainerStep,
  toShown: <T>(sentence: T) => T,
  flow: Flow | undefined,
  stepIndex: StepIndex,
  visibleIndex: string,
): HumanizedStep {
  const flowStep = isStepWithReusableFlow(step) ? step : undefined;
  const { said: told, fault } = tellStep(step);
  const said = told && withReferences(told, toShown);
  return {
    step: said && inEnglish(said),
    said,
    stepType: step.stepType,
    stepIndex,
    visibleIndex,
    isDisabledStep: step.disabled,
    isExpanded: Boolean(step.isExpanded),
    isAutoLoginFlow: isAutoLoginFlow(flow),
    collapsed: Boolean(flowStep?.collapsed),
    flowId: flow?.id,
    flowInstanceId: flowStep?.instanceId,
    flowInvariantId: flow?.invariant_id,
    userDescription: step.annotations?.description,
    // Disabled steps do not run.
    validation: fault && !step.disabled ? [{ humanized: inEnglish(fault), said: fault }] : [],
    assertionType: (step as { assertionType?: string }).assertionType,
  };
}

/** The records of one list of steps, which stands at the given index. Steps without a sentence are not shown. */
export function generateHumanizedSteps(
  indexPrefix: StepIndex,
  steps: readonly TrainerStep[],
  variables?: StepVariables,
): HumanizedStep[] {
  if (!variables) console.trace('Variables are not provided. Humanization will not be 100% at');
  const validation = new FlowValidation();
  const toShown = createPatternHumanizer(variables);
  const records = steps.map((step, position) => {
    const index = [...indexPrefix, position];
    const visibleIndex = index.map(at => at + 1).join('.');
    const flow = isStepWithReusableFlow(step) ? step.flow : undefined;
    return validation.processStep(step, humanizeStep(step, toShown, flow, index, visibleIndex), flow);
  });
  return validation.finalizeValidations(records).filter(record => record.step);
}

/** What the step list says of a step: the user's own description, else its sentence. */
export function stepDescription({ userDescription, step }: Partial<HumanizedStep>): string | undefined {
  return (userDescription && readZerezuzezoString(userDescription)) || step;
}
