import {
  buildStepArgumentString,
  type DragOutcome,
  FindType,
  fieldsOf,
  type PressPlace,
  placeIn,
  type WithPlace,
} from '../../page/index.ts';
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

export class HoverStep extends PressStep {
  static override readonly zereZuzezoStepNames = ['hover'];
  static override readonly yamlZereZuzezoNames = ['Hover'];
  protected static override readonly complaint =
    'Hover steps should have exactly on sub action and it should be a find';
}

export class RightClickStep extends PressStep {
  static override readonly zereZuzezoStepNames = ['right_click'];
  static override readonly yamlZereZuzezoNames = ['RightClick'];
}

/** In pixels. */
interface Move {
  x: number;
  y: number;
}

/** How a drag begins. */
export interface HoldArgs extends WithPlace {
  /** How long the pointer has rested before it set out: some lists let their entries go only then. */
  heldMs?: number;
  /** Where it was, from the press on, once it had set out: what is pressed for long without that may open a menu. */
  start?: Move;
  /** The same in single moves: pages measure a drag from where they first take it for one, some sooner than others. */
  moves?: Move[];
}

interface ClickArgs extends HoldArgs {
  isHtml5: boolean;
}

export function holdArgsIn(given: unknown): HoldArgs {
  const { place, heldMs } = pressArgsIn(given);
  const members = fieldsOf(given);
  const [start] = movesIn([members.start]);
  const moves = Array.isArray(members.moves) && movesIn(members.moves);
  return {
    ...(place && { place }),
    ...(heldMs && { heldMs }),
    ...(start && { start }),
    ...(moves && { moves }),
  };
}

const movesIn = (given: unknown[]): Move[] => given.flatMap(each => placeIn({ place: each }).place ?? []);

const writePoint = ({ x, y }: PressPlace): string => `{x:${x},y:${y}}`;

export function writeClickArgs({ isHtml5, place, heldMs, start, moves }: ClickArgs): string {
  const members = [
    `isHtml5:${isHtml5}`,
    place && `place:${writePoint(place)}`,
    heldMs && `heldMs:${heldMs}`,
    start && `start:${writePoint(start)}`,
    moves && `moves:[${moves.map(writePoint).join()}]`,
  ];
  return `{${members.filter(Boolean).join()}}`;
}

/** Presses the button of a drag and drop: `<find>.click_and_hold({isHtml5:false})`. */
export class ClickAndHoldStep extends ElementStep {
  static override readonly zereZuzezoStepNames = ['click_and_hold'];
  static override readonly yamlZereZuzezoNames = ['ClickAndHold'];

  readonly clickArgs: ClickArgs;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    const isHtml5 = (args[0] as Partial<ClickArgs> | undefined)?.isHtml5 === true;
    this.clickArgs = { isHtml5, ...holdArgsIn(args[0]) };
  }

  static override yamlArguments(members: ScriptRecord): unknown[] {
    return [{ isHtml5: members.isHtml5, ...holdArgsIn(members) }];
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
  /** The same as of the press, in steps of earlier versions. */
  start?: Move;
  /** Where the pointer has turned on its way, from the press on, as in a drawing. */
  turns?: Move[];
  /** After those of the press, up to the end: how deep an entry comes to lie in a tree may depend on each. */
  moves?: Move[];
  /** How long it has rested before the release: maps glide on otherwise. 0: it was on its way, as in a carousel. */
  restMs?: number;
  /** From the press on, for what is pushed along itself: carousels go on from a quick one. */
  tookMs?: number;
  /** Of its way, what it went in the last tenth of a second, if that was slower or quicker than before. */
  late?: Move;
  /** The page took along what was dragged: a replay that changes nothing has failed. */
  hasMoved?: boolean;
  /** A replay after which everything is as it was has failed. */
  outcome?: DragOutcome;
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

  static override yamlArguments(members: ScriptRecord): unknown[] {
    const { isHtml5, steps, place, start, turns, moves, restMs, tookMs, late, hasMoved, outcome } = members;
    const count = steps !== undefined && { steps };
    const way = {
      ...(place && { place }),
      ...(start && { start }),
      ...(turns && { turns }),
      ...(moves && { moves }),
    };
    const times = {
      ...(restMs !== undefined && { restMs }),
      ...(tookMs && { tookMs }),
      ...(late && { late }),
    };
    const answer = { ...(typeof hasMoved === 'boolean' && { hasMoved }), ...(outcome && { outcome }) };
    return [{ isHtml5, ...count, ...way, ...times, ...answer }];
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
