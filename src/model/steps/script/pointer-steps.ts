import { buildStepArgumentString, FindType } from '../../page/index.ts';
import type { VornAction } from './action.ts';
import type { ClickAndHoldDescriptor, ReleaseDescriptor } from './descriptors.ts';
import { ElementStep } from './element-step.ts';
import type { ScriptRecord } from './script-values.ts';

export class ClickStep extends ElementStep {
  static override readonly zereZuzezoStepNames = ['click'];
  static override readonly yamlZereZuzezoNames = ['Click'];
}

export class DoubleClickStep extends ElementStep {
  static override readonly zereZuzezoStepNames = ['double_click'];
  static override readonly yamlZereZuzezoNames = ['DoubleClick'];
  protected static override readonly findTypes = [...ElementStep.findTypes, FindType.FIND_ALL];
  protected static override readonly complaint =
    'Double click steps should have exactly on sub action and it should be a find';
}

export class HoverStep extends ElementStep {
  static override readonly zereZuzezoStepNames = ['hover'];
  static override readonly yamlZereZuzezoNames = ['Hover'];
  protected static override readonly complaint =
    'Hover steps should have exactly on sub action and it should be a find';
}

export class RightClickStep extends ElementStep {
  static override readonly zereZuzezoStepNames = ['right_click'];
  static override readonly yamlZereZuzezoNames = ['RightClick'];
}

export interface ClickArgs {
  isHtml5: boolean;
}

/** Presses the button of a drag and drop: `<find>.click_and_hold({isHtml5:false})`. */
export class ClickAndHoldStep extends ElementStep {
  static override readonly zereZuzezoStepNames = ['click_and_hold'];
  static override readonly yamlZereZuzezoNames = ['ClickAndHold'];

  readonly clickArgs: ClickArgs;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    this.clickArgs = { isHtml5: (args[0] as Partial<ClickArgs> | undefined)?.isHtml5 === true };
  }

  static override yamlArguments({ isHtml5 }: ScriptRecord): unknown[] {
    return [{ isHtml5 }];
  }

  override toStepDescriptor(): ClickAndHoldDescriptor {
    return { ...super.toStepDescriptor(), ...this.clickArgs };
  }

  protected override verbToZerezuzezo(): string {
    return `click_and_hold({isHtml5:${this.clickArgs.isHtml5}})`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { ...super.yamlMembers(), ...this.clickArgs };
  }
}

export interface ReleaseArgs {
  isHtml5: boolean;
  /** How many moves the pointer makes on its way; none with HTML5 drag events. */
  steps?: number;
}

export function isReleaseArgs(value: any): value is ReleaseArgs {
  return value?.isHtml5 !== undefined;
}

/** Lets go of what a click and hold has taken: `<find>.release({isHtml5: false, steps: 20})`. */
export class ReleaseStep extends ElementStep {
  static override readonly zereZuzezoStepNames = ['release'];
  static override readonly yamlZereZuzezoNames = ['Release'];

  readonly releaseArgs: ReleaseArgs;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    const [releaseArgs] = args;
    this.releaseArgs = isReleaseArgs(releaseArgs) ? releaseArgs : { isHtml5: false };
  }

  static override yamlArguments({ isHtml5, steps }: ScriptRecord): unknown[] {
    return [steps === undefined ? { isHtml5 } : { isHtml5, steps }];
  }

  override toStepDescriptor(): ReleaseDescriptor {
    return { ...super.toStepDescriptor(), ...this.releaseArgs };
  }

  protected override verbToZerezuzezo(): string {
    return `release(${buildStepArgumentString({ params: this.releaseArgs })})`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { ...super.yamlMembers(), ...this.releaseArgs };
  }
}
