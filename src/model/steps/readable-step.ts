import { ElementSelectorStore } from '../../find/selectors/index.ts';
import { isMobileFindDescriptor, isMobileFindSpecification } from '../page/index.ts';
import type { FlowItem } from './flow-item.ts';
import { ZerezuzezoImporter } from './importer.ts';
import type { Snippet } from './snippets.ts';
import { isStepWithFind } from './step-guards.ts';
import type { TrainerStep } from './trainer-step.ts';
import { translateToZerezuzezoStep } from './translate.ts';
import type { StepVariables } from './variable-lookup.ts';

/** Checks and variables of mobile tests are saved as records, too. */
export const isOnDevice = (step: TrainerStep): boolean =>
  isStepWithFind(step) &&
  (isMobileFindDescriptor(step.findDescriptor) || isMobileFindSpecification(step.findDescriptor));

/**
 * Fails, with the reason, for what would become a step that can be saved but not opened again: one closes the test.
 * Steps that create variables add theirs to the given ones.
 */
export function refuseUnreadableStep(
  item: FlowItem,
  variables: StepVariables,
  snippets: Record<string, Snippet>,
): void {
  // The steps of mobile tests come as they are saved.
  if (item.vornStep) return;
  const [step] = translateToZerezuzezoStep(undefined, item, 0, 'add').recordedSteps.steps;
  if (!step?.willGenerateZerezuzezo() || isOnDevice(step)) return;
  const steps = { steps: [], flowSelectors: new ElementSelectorStore() };
  const reader = new ZerezuzezoImporter(steps, variables, snippets);
  reader.parseStepFromZerezuzezo(step.generateZerezuzezo());
}
