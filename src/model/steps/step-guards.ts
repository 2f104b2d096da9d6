import { fieldsOf, isCustomFindDescriptor } from '../page/index.ts';
import { DatabaseQueryStep } from './kinds/database-query.ts';
import { SendHttpRequestStep } from './kinds/send-http-request.ts';
import { isVornStepAdapter, PushFileStep, type VornStepAdapter } from './script/index.ts';
import { StepType } from './step-type.ts';
import type { StepWithFindImpl } from './step-with-find.ts';

const conditionalTypes: unknown[] = [StepType.ASSERTION, StepType.ASSERT_VARIABLE, StepType.EVALUATE_JS];

/** Whether the step can open a branch of the test. */
export const isConditionalStep = (step: unknown): boolean =>
  conditionalTypes.includes(fieldsOf(step).stepType);

export const isStepWithFind = (step: unknown): step is StepWithFindImpl =>
  fieldsOf(step).findDescriptor !== undefined;

/** Whether the step waits for a tab. */
export const isStepWithTab = (step: unknown): boolean => fieldsOf(step).tabSelector !== undefined;

/** Whether the user wrote the query by which the step finds its element. */
export const isCustomFind = (step: unknown): boolean => isCustomFindDescriptor(fieldsOf(step).findDescriptor);

export const isPushFileStep = (step: unknown): step is VornStepAdapter =>
  isVornStepAdapter(step) && step.vornStep instanceof PushFileStep;

/** Whether the step creates several variables, which it keeps in `variables`. */
export const isMultiOutputVariablesTrainerStep = (
  step: unknown,
): step is SendHttpRequestStep | DatabaseQueryStep =>
  step instanceof SendHttpRequestStep || step instanceof DatabaseQueryStep;

export const isMultiOutputVariablesStep = isMultiOutputVariablesTrainerStep;
