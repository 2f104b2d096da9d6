import { ElementSelectorStore } from '../../../find/selectors/index.ts';
import type { Flow } from '../flow.ts';
import { ZerezuzezoImporter } from '../importer.ts';
import {
  createVariableStepWithUpdatedReusableSnippet,
  isCreateVariableStep,
} from '../kinds/create-variable.ts';
import {
  createDatabaseQueryStepWithUpdatedReusableSnippet,
  DatabaseQueryStep,
} from '../kinds/database-query.ts';
import { createEvaluateJsStepWithUpdatedReusableSnippet, isEvaluateJSStep } from '../kinds/evaluate-js.ts';
import { isStepWithReusableFlow } from '../kinds/execute-flow.ts';
import type { Snippet } from '../snippets.ts';
import type { TrainerStep } from '../trainer-step.ts';
import type { StepVariables } from '../variable-lookup.ts';

/** The steps of one flow. */
export class FlowSteps {
  steps: TrainerStep[];

  constructor(steps: TrainerStep[] = []) {
    this.steps = steps;
  }

  import(flow: Flow, variables: StepVariables, snippets: Record<string, Snippet>): ZerezuzezoImporter {
    const target = { steps: [], flowSelectors: new ElementSelectorStore() };
    const importer = new ZerezuzezoImporter(target, variables, snippets);
    importer.run(flow);
    this.steps = [...importer.flowSteps.steps];
    return importer;
  }

  updateFlow(flow: Flow): void {
    const [first] = this.steps;
    if (isStepWithReusableFlow(first)) first.flow = flow;
  }

  getStepCount(): number {
    return this.steps.length;
  }

  getStep(position: number): TrainerStep | undefined {
    return this.steps[position];
  }

  deleteStep(position: number): void {
    this.steps = this.steps.filter((_, at) => at !== position);
  }

  toggleDisabledStep(position: number, disabled: boolean): void {
    this.steps[position]?.setDisabled(disabled);
  }

  /** Binds the steps to the new versions of reusable snippets: one, or a list or map of them. */
  updateSnippetReferences(snippets: Snippet | Snippet[] | Record<string, Snippet>): void {
    for (const snippet of listOf(snippets)) {
      this.steps = this.steps.map(step => withUpdatedSnippet(step, snippet));
    }
  }
}

function listOf(snippets: Snippet | Snippet[] | Record<string, Snippet>): Snippet[] {
  if (Array.isArray(snippets)) return snippets;
  return typeof snippets.invariant_id === 'string'
    ? [snippets as Snippet]
    : Object.values(snippets as Record<string, Snippet>);
}

function withUpdatedSnippet(step: TrainerStep, snippet: Snippet): TrainerStep {
  const updated = rebind(step, snippet);
  if (updated === step) return step;
  updated.annotations = step.annotations;
  updated.setDisabled(step.disabled);
  const id = step.stepId();
  if (id) updated.setStepId(id);
  return updated;
}

function rebind(step: TrainerStep, snippet: Snippet): TrainerStep {
  if (isCreateVariableStep(step)) return createVariableStepWithUpdatedReusableSnippet(step, snippet);
  if (isEvaluateJSStep(step)) return createEvaluateJsStepWithUpdatedReusableSnippet(step, snippet);
  if (step instanceof DatabaseQueryStep) {
    return createDatabaseQueryStepWithUpdatedReusableSnippet(step, snippet);
  }
  return step;
}
