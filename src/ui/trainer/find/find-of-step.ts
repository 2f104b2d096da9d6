/*
 * Finds where a step keeps its find and decides from that what the step's badge offers. A step
 * that carries the find itself is answered first; otherwise the descriptor of a script step is
 * looked into. The badge uses the same lookup as its last test.
 */
import { isConfigured, isRepeatedElementDetected } from '../../../find/selectors/index.ts';
import type { FindDescriptor, FindOptions } from '../../../model/page/index.ts';
import { isStepWithFind } from '../../../model/steps/index.ts';
import { isVornStepAdapter } from '../../../model/steps/script/index.ts';
import type { EditedStep } from '../forms/edited-step.ts';
import { getScriptStepFindTarget, type ScriptStepWithFind } from './script-step-find.ts';

interface StepFind {
  findDescriptor: FindDescriptor;
  findOptions: FindOptions;
}

/** Of a step that finds an element; nothing for all others. */
export function findOfStep(step: EditedStep): StepFind | undefined {
  const { findDescriptor, findOptions = {} } = step;
  if (isStepWithFind(step)) return { findDescriptor, findOptions };
  const descriptor = isVornStepAdapter(step) ? (step.vornStep as ScriptStepWithFind).descriptor : undefined;
  // getScriptStepFindTarget throws when a descriptor holds no find, so this test has to come
  // before it.
  const isFinding = descriptor?.find?.findTarget || descriptor?.targetElementDescriptor;
  return isFinding ? getScriptStepFindTarget({ descriptor }) : undefined;
}

export type BadgeMode = 'one-click' | 'full-menu' | 'none';

/** What a click on the badge offers. */
export function badgeModeOf(step: EditedStep): BadgeMode {
  // A configured tab is tested first, so it gives one click even when the hint for repeated
  // elements is set.
  if (step.tabSelector?.configuration) return 'one-click';
  if (isRepeatedElementDetected(step.findOptions)) return 'full-menu';
  return isConfigured(findOfStep(step)?.findDescriptor) ? 'one-click' : 'none';
}
