import { isLegacyReusableSnippetDescriptor, isReusableSnippetDescriptor } from '../../page/index.ts';
import { IfConditionStep } from './condition-steps.ts';
import { CreateVariableStep } from './create-variable-step.ts';
import { EvaluateJavaScriptStep } from './evaluate-steps.ts';
import { importFlowSteps, type StoredFlow } from './importer.ts';
import { isJavaScriptActionDescriptor } from './javascript-action.ts';
import { isCreateVariableMobileStep } from './mobile-steps.ts';
import { DatabaseQueryStep } from './request-steps.ts';
import { distinctStrings } from './script-values.ts';
import type { VornStep } from './step.ts';

/** The invariant ids of the reusable snippets that the steps of flows run, each once. */
export function getSnippetIdsFromFlows(flows: readonly StoredFlow[]): string[] {
  return distinctStrings(flows.flatMap(importFlowSteps).flatMap(step => reusableSnippetIdOf(step) ?? []));
}

export function reusableSnippetIdOf(step: VornStep): string | undefined {
  const descriptor = snippetDescriptorOf(step);
  const isReusable = isReusableSnippetDescriptor(descriptor) || isLegacyReusableSnippetDescriptor(descriptor);
  return isReusable ? descriptor.snippetInvariantId : undefined;
}

function snippetDescriptorOf(step: VornStep): unknown {
  if (step instanceof DatabaseQueryStep) return step.descriptor.snippet;
  const runs =
    step instanceof EvaluateJavaScriptStep
      ? step.evaluateJsAction
      : step instanceof IfConditionStep
        ? step.primaryAction
        : step instanceof CreateVariableStep
          ? step.actions[0]
          : isCreateVariableMobileStep(step) && step.descriptor.generator;
  return isJavaScriptActionDescriptor(runs) ? runs.javaScript : undefined;
}
