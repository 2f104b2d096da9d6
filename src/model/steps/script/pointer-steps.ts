import { buildStepArgumentString, FindType, fieldsOf, placeIn, type WithPlace } from '../../page/index.ts';
import type { VornAction } from './action.ts';
import type { ClickAndHoldDescriptor, PressDescriptor, ReleaseDescriptor } from './descriptors.ts';
import { ElementStep } from './element-step.ts';
import { pressArgsIn } from './press-args.ts';
import type { ScriptRecord } from './script-values.ts';

abstract class PressStep extends ElementStep {
  readonly pressArgs = pressArgsIn(this.args[0]);

  static override yamlArguments(members: ScriptRecord): unknown[] {
    const press = pressArgsIn(members);
    return Object.keys(press).length ? [press] : [];
  }

  override toStepDescriptor(): PressDescriptor {
    return { ...super.toStepDescriptor(), ...this.pressArgs };
  }

  protected override yamlMembers(): ScriptRecord {
    return { ...super.yamlMembers(), ...this.pressArgs };
  }
}

export class ClickStep extends PressStep {
  static override readonly zereZuzezoStepNames = ['click'];
  static override readonly yamlZereZuzezoNames = ['Click'];
}

export class DoubleClickStep extends PressStep {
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

export class RightClickStep extends PressStep {
  static override readonly zereZuzezoStepNames = ['right_click'];
  static override readonly yamlZereZuzezoNames = ['RightClick'];
}

interface ClickArgs extends WithPlace {
  isHtml5: boolean;
}

export function writeClickArgs({ isHtml5, place }: ClickArgs): string {
  return `{isHtml5:${isHtml5}${place ? `,place:{x:${place.x},y:${place.y}}` : ''}}`;
}

/** Presses the button of a drag and drop: `<find>.click_and_hold({isHtml5:false})`. */
export class ClickAndHoldStep extends ElementStep {
  static override readonly zereZuzezoStepNames = ['click_and_hold'];
  static override readonly yamlZereZuzezoNames = ['ClickAndHold'];

  readonly clickArgs: ClickArgs;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    const isHtml5 = (args[0] as Partial<ClickArgs> | undefined)?.isHtml5 === true;
    this.clickArgs = { isHtml5, ...placeIn(args[0]) };
  }

  static override yamlArguments({ isHtml5, place }: ScriptRecord): unknown[] {
    return [{ isHtml5, ...(place && { place }) }];
  }

  override toStepDescriptor(): ClickAndHoldDescriptor {
    return { ...super.toStepDescriptor(), ...this.clickArgs };
  }

  protected override verbToZerezuzezo(): string {
    return `click_and_hold(${writeClickArgs(this.clickArgs)})`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { ...super.yamlMembers(), ...this.clickArgs };
  }
}

export interface ReleaseArgs extends WithPlace {
  isHtml5: boolean;
  /** How many moves the pointer makes on its way; none with HTML5 drag events. */
  steps?: number;
  /** Where the pointer was, from the press on, once the drag had begun: some pages ask which way it sets out. */
  start?: { x: number; y: number };
  /** The page took along what was dragged: a replay that changes nothing has failed. */
  hasMoved?: boolean;
}

function isReleaseArgs(value: unknown): value is ReleaseArgs {
  return fieldsOf(value).isHtml5 !== undefined;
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

  static override yamlArguments({ isHtml5, steps, place, start, hasMoved }: ScriptRecord): unknown[] {
    const moves = steps !== undefined && { steps };
    const way = { ...(place && { place }), ...(start && { start }) };
    return [{ isHtml5, ...moves, ...way, ...(hasMoved === true && { hasMoved }) }];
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
