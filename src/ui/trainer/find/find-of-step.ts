import { isConfigured, isRepeatedElementDetected } from '../../../find/selectors/index.ts';
import type { FindDescriptor, FindOptions } from '../../../model/page/index.ts';
import { isStepWithFind, type TrainerStep } from '../../../model/steps/index.ts';
import { isVornStepAdapter } from '../../../model/steps/script/index.ts';
import { getScriptStepFindTarget } from './script-step-find.ts';

export type AnyStep = TrainerStep & Record<string, any>;

interface StepFind {
  findDescriptor: FindDescriptor;
  findOptions: FindOptions;
}

/** Of a step that finds an element; nothing for all others. */
export function findOfStep(step: AnyStep): StepFind | undefined {
  const { findDescriptor, findOptions = {} } = step;
  if (isStepWithFind(step)) return { findDescriptor, findOptions };
  const descriptor = isVornStepAdapter(step) ? (step.vornStep as any).descriptor : undefined;
  const isFinding = descriptor?.find?.findTarget || descriptor?.targetElementDescriptor;
  return isFinding ? getScriptStepFindTarget({ descriptor }) : undefined;
}

export type BadgeMode = 'one-click' | 'full-menu' | 'none';

/** What a click on the badge offers. */
export function badgeModeOf(step: AnyStep): BadgeMode {
  if (step.tabSelector?.configuration) return 'one-click';
  if (isRepeatedElementDetected(step.findOptions)) return 'full-menu';
  return isConfigured(findOfStep(step)?.findDescriptor) ? 'one-click' : 'none';
}
