import type { ItemWith } from '../flow-item.ts';
import {
  type SetViewportStep as ScriptSetViewportStep,
  type ViewportSize,
  viewportToZerezuzezo,
} from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { PlainStep } from './plain-step.ts';

/** Gives the page a size in pixels; a width or height of 0 counts as not set. */
export class ViewportStep extends PlainStep {
  static override readonly type = StepType.SET_VIEWPORT;

  size?: ViewportSize | undefined;

  constructor(size?: ViewportSize) {
    super();
    this.options = { executionContext: 'background', editable: true };
    this.size = size;
  }

  static generateStepFromVornStep(scriptStep: ScriptSetViewportStep): ViewportStep {
    return new ViewportStep(scriptStep.size);
  }

  override generateZerezuzezo(): string {
    return viewportToZerezuzezo(this.size);
  }
}

function humanizeViewportStep({ size }: ViewportStep): string {
  const { width, height } = size ?? {};
  const sides = [width && `width ${width}`, height && `height ${height}`].filter(Boolean);
  return `Set viewport size${sides.length ? ` to ${sides.join(' and ')}` : ''}`;
}

export const viewportKind = defineKind({
  step: ViewportStep,
  sentence: humanizeViewportStep,
  translators: { viewport: (item: ItemWith<{ size?: ViewportSize }>) => new ViewportStep(item.size) },
  scriptSteps: ['SetViewport'],
});
