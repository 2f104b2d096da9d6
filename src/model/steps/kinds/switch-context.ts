import { selectorPrototypeToSelector } from '../../../find/selectors/index.ts';
import {
  FindType,
  fieldsOf,
  isFindOneDescriptor,
  type Phrase,
  type SelectorPrototype,
  type StepFindDescriptor,
  say,
} from '../../page/index.ts';
import { findPhrase } from '../find-phrase.ts';
import type { FlowItem } from '../flow-item.ts';
import { createFindDescriptor } from '../recorded-find.ts';
import { isSwitchRoot, type SwitchContextStep as ScriptSwitchContextStep } from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { isElementFind, type RebuildContext, StepWithFindImpl } from '../step-with-find.ts';

/** Makes another tab or frame the one that the steps after it act in. */
export class SwitchContextToStep extends StepWithFindImpl {
  constructor(findDescriptor?: StepFindDescriptor, findOptions?: StepWithFindImpl['findOptions']) {
    super(StepType.SWITCH_CONTEXT, findDescriptor, findOptions);
    this.options = { editable: false };
  }

  static getStepType(): StepType {
    return StepType.SWITCH_CONTEXT;
  }

  static generateStepFromVornStep(
    scriptStep: ScriptSwitchContextStep,
    context: RebuildContext,
  ): SwitchContextToStep {
    if (isSwitchRoot(scriptStep.switch)) return new SwitchContextToStep();
    const { findDescriptor, findOptions } = SwitchContextToStep.getFindDescriptorAndFindOptions(
      scriptStep,
      context,
    );
    if (!isElementFind(findDescriptor) && findDescriptor?.type !== FindType.FIND_TAB) {
      throw new Error('No FindDescriptor found for Switch Context Step');
    }
    return new SwitchContextToStep(findDescriptor, findOptions);
  }

  hasFrameOrTabTarget(): boolean {
    return Boolean(this.findDescriptor);
  }

  override generateZerezuzezo(): string {
    if (!this.hasFrameOrTabTarget()) return 'switch_context_to("root")';
    return `${this.findDescriptorToZerezuzezo()}.switch_context_to()`;
  }
}

export function isSwitchContextToStep(step: unknown): step is SwitchContextToStep {
  return fieldsOf(step).stepType === StepType.SWITCH_CONTEXT;
}

const isSwitchToRootFrame = (step: unknown): boolean => isSwitchContextToStep(step) && !step.findDescriptor;

export const isSwitchFrame = (step: unknown): boolean =>
  isSwitchToRootFrame(step) ||
  (isSwitchContextToStep(step) && step.findDescriptor?.type === FindType.FIND_ONE);

export const isSwitchTab = (step: unknown): boolean =>
  isSwitchContextToStep(step) && step.findDescriptor?.type === FindType.FIND_TAB;

/**
 * The nearest earlier switch to a tab or frame among `steps[from..to]`. A frame belongs to its tab, so a frame
 * switch before the last tab switch no longer counts.
 */
export function getPriorSwitchContextStep<Step>(
  steps: readonly Step[],
  from: number,
  to: number,
  kind: 'tab' | 'frame',
): Step | undefined {
  const clamp = (position: number) => Math.min(Math.max(position, 0), steps.length - 1);
  const range = steps.slice(Math.max(clamp(from), 0), clamp(to) + 1);
  const lastTabSwitch = range.findLastIndex(isSwitchTab);
  if (kind === 'tab') return range[lastTabSwitch];
  return kind === 'frame' ? range.slice(lastTabSwitch + 1).findLast(isSwitchFrame) : undefined;
}

const sentenceOf = (step: SwitchContextToStep): Phrase =>
  say`<b>Switch</b> context to ${step.findDescriptor ? findPhrase(step) : say`the root frame`}`;

/** An item of a tab's root frame, or one that tells nothing about a frame's element, leads back to the root frame. */
function namesFrame(item: FlowItem): boolean {
  if (String(item.frameId) === '0') return false;
  if (item.elementSelectors || item.selectorPrototype || item.selector) return true;
  if (isFindOneDescriptor(item.findDescriptor)) return true;
  return Object.keys(selectorPrototypeToSelector(item as SelectorPrototype)).some(key => key !== 'uuid');
}

export const switchContextKind = defineKind({
  step: SwitchContextToStep,
  sentence: sentenceOf,
  translators: {
    'switch-context-to': (item, store, findOptions) => {
      if (item.findDescriptor?.type === FindType.FIND_TAB) {
        return new SwitchContextToStep(item.findDescriptor, findOptions);
      }
      if (!namesFrame(item)) return new SwitchContextToStep();
      return new SwitchContextToStep(createFindDescriptor(item, store), findOptions);
    },
  },
  scriptSteps: ['SwitchContext'],
});
