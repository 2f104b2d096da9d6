import { StepType } from '../step-type.ts';
import { ClickStep } from './click.ts';
import { definePressKind, PressStep } from './press-step.ts';

export class DoubleClickStep extends PressStep {
  static override readonly type = StepType.DOUBLE_CLICK;
  static override readonly refusal = 'No FindDescriptor found for Double Click Step';

  canBeCollapsed = true;

  /** The first click of the double click was recorded as such: it bears the same time stamp. */
  isCollapsible(previous: unknown): boolean {
    return (
      previous instanceof ClickStep &&
      previous.sourceEventIdentifiers.some(click => this.sourceEventIdentifiers.includes(`double-${click}`))
    );
  }

  mergePreviousStep(_previous: ClickStep): void {}

  override generateZerezuzezo(): string {
    return this.writePress('double_click');
  }
}

export const doubleClickKind = definePressKind(
  DoubleClickStep,
  'double-click',
  'DoubleClick',
  'Double-click',
);
