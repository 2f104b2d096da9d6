import { type Phrase, say } from '../../page/index.ts';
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

function sentenceOf({ size }: ViewportStep): Phrase {
  const { width, height } = size ?? {};
  if (width && height) return say`<b>Set viewport size</b> to width ${width} and height ${height}`;
  if (width) return say`<b>Set viewport size</b> to width ${width}`;
  return height ? say`<b>Set viewport size</b> to height ${height}` : say`<b>Set viewport size</b>`;
}

export const viewportKind = defineKind({
  step: ViewportStep,
  sentence: sentenceOf,
  translators: { viewport: (item: ItemWith<{ size?: ViewportSize }>) => new ViewportStep(item.size) },
  scriptSteps: ['SetViewport'],
});
