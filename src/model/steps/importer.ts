import type { ElementSelectorStore } from '../../find/selectors/index.ts';
import { inEnglish, type Phrase, shownVariableName, withReferences } from '../page/index.ts';
import { deepCopy } from './copy.ts';
import type { Flow } from './flow.ts';
import { findKindOfScriptStep, sentenceOfStep } from './kinds.ts';
import {
  findUniqueVariableReferencesInValue,
  importFlowSteps,
  isVornStepV2,
  parseStatements,
  reusableSnippetIdOf,
  type VornStep,
  VornStepAdapter,
} from './script/index.ts';
import type { Snippet } from './snippets.ts';
import { addStepSelectors } from './step-selectors.ts';
import type { RebuildContext } from './step-with-find.ts';
import type { TrainerStep } from './trainer-step.ts';
import type { StepVariables } from './variable-lookup.ts';

interface ImportedSteps {
  steps: TrainerStep[];
  flowSelectors: ElementSelectorStore;
  flowInvariantId?: string;
}

/** Reads a stored flow, or one line of script, into the trainer's steps. */
export class ZerezuzezoImporter {
  readonly flowSteps: ImportedSteps;
  /** The session's variables; steps that create variables add theirs. */
  readonly variables: StepVariables;
  readonly snippets: Record<string, Snippet>;

  constructor(
    flowSteps: ImportedSteps,
    variables: StepVariables = {},
    snippets: Record<string, Snippet> = {},
  ) {
    this.flowSteps = flowSteps;
    this.variables = variables;
    this.snippets = snippets;
  }

  /** Fails as a whole: a flow that is read in part would lose the rest at the next save. */
  run(flow: Flow): void {
    for (const scriptStep of importFlowSteps(flow)) this.flowSteps.steps.push(this.toTrainerStep(scriptStep));
    if (flow.invariant_id) this.flowSteps.flowInvariantId = flow.invariant_id;
  }

  parseStepFromZerezuzezo(text: string): TrainerStep | undefined {
    const [scriptStep] = parseStatements(text);
    return scriptStep && this.toTrainerStep(scriptStep);
  }

  toTrainerStep(scriptStep: VornStep): TrainerStep {
    const step = rebuildStep(scriptStep, { variables: this.variables, snippets: this.snippets });
    if (scriptStep.isDisabled()) step.setDisabled(true);
    if (scriptStep.annotation) step.annotations = deepCopy(scriptStep.annotation);
    const id = scriptStep.stepId();
    if (id) step.setStepId(id);
    addStepSelectors(step, this.flowSteps.flowSelectors);
    return step;
  }
}

function rebuildStep(scriptStep: VornStep, context: RebuildContext): TrainerStep {
  const kind = findKindOfScriptStep(scriptStep);
  if (kind?.rebuild) return kind.rebuild(scriptStep, context);
  if (kind) return kind.step.generateStepFromVornStep(scriptStep, context);
  if (isVornStepV2(scriptStep)) return new VornStepAdapter(scriptStep);
  throw new Error(`The trainer has no step for "${scriptStep.name}"`);
}

/** People know variables by other names than those that are stored. */
const withShownNames = (text: string): string =>
  text.replace(/(?<=\{\{@)[\w.]+/g, name => shownVariableName(name));

/** Variables of which no more than the names is known. */
export const variablesCalled = (names: readonly string[]): StepVariables =>
  Object.fromEntries(names.map(name => [name, { name, humanizedName: shownVariableName(name), value: '' }]));

/** What a stored step does, as its script says it; nothing where the trainer cannot read it. */
export function sentenceOfScript(
  scriptStep: VornStep,
  snippets: Record<string, Snippet> = {},
): Phrase | undefined {
  try {
    // No session is at hand that has them, and a sentence needs no more of them than their names.
    const names = findUniqueVariableReferencesInValue(scriptStep.toStepDescriptor());
    const sentence = sentenceOfStep(rebuildStep(scriptStep, { variables: variablesCalled(names), snippets }));
    return sentence && withReferences(sentence, withShownNames);
  } catch {
    // The step may run all the same.
    return undefined;
  }
}

/** A step says "the value of variable total" as soon as it has been read again, and {{@total}} until then. */
const withVariablesAlike = (sentence: string): string =>
  sentence.replace(/"\{\{@([\w.]+)\}\}"|(?:the value of|assigned to) (?:the )?variable "([\w.]+)"/g, '@$1$2');

/** The same, but nothing where its flow says it in other words. */
export function sentenceOfStored(scriptStep: VornStep): Phrase | undefined {
  const stored = withShownNames(scriptStep.getDescriptionForLogging());
  const id = reusableSnippetIdOf(scriptStep);
  // A script has no more of a reusable snippet than its id. Its name is one of those that the stored line quotes.
  const names = id ? [...stored.matchAll(/"(.+?)"/g)].map(([, name]) => ({ [id]: { name: name! } })) : [{}];
  return names
    .map(snippets => sentenceOfScript(scriptStep, snippets))
    .find(
      said =>
        said && withVariablesAlike(inEnglish(said).replace(/\s*\n\s*/g, ' ')) === withVariablesAlike(stored),
    );
}
