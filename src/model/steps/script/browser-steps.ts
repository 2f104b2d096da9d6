/*
 * Holds the steps that act on the browser or the run and not on an element. A constructor takes
 * the arguments of the verb from the script; for a flow in YAML, yamlArguments first puts the
 * named members into that same order, so both forms end in one constructor. The way out mirrors
 * this: verbToZerezuzezo writes the call, and yamlMembers gives back the names that yamlArguments
 * reads. Adding an argument to a step therefore means changing these together.
 */
import { buildStepArgumentString, escapeZerezuzezoString, type VornSymbol } from '../../page/index.ts';
import type { VornAction } from './action.ts';
import { BareStep } from './bare-step.ts';
import type {
  EchoDescriptor,
  NavigateDescriptor,
  Navigation,
  SetViewportDescriptor,
  ViewportSize,
  WaitDescriptor,
} from './descriptors.ts';
import { pressArgsIn } from './press-args.ts';
import { parseArgument, type ScriptRecord } from './script-values.ts';
import { VornStep } from './step.ts';

export class AwaitUploadsStep extends BareStep {
  static override readonly zereZuzezoStepNames = ['await_uploads'];
  static override readonly yamlZereZuzezoNames = ['AwaitUploads'];
}

export class WaitStep extends VornStep {
  static readonly stepName = 'Wait';
  static override readonly zereZuzezoStepNames = ['wait'];
  static override readonly yamlZereZuzezoNames = ['Wait'];

  readonly milliseconds: number;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    this.milliseconds = WaitStep.validateWait(args[0]);
  }

  static override yamlArguments({ milliseconds }: ScriptRecord): unknown[] {
    return [milliseconds];
  }

  /**
   * Refuses a value that is not already a number instead of converting it: 1500 passes, while the
   * text "1500" throws and the step is not built.
   */
  static validateWait(value: unknown): number {
    if (typeof value !== 'number') throw new Error(`Invalid wait argument [${value}]`);
    return value;
  }

  override toStepDescriptor(): WaitDescriptor {
    return { milliseconds: this.milliseconds, actionCode: this.actionCode };
  }

  protected override verbToZerezuzezo(): string {
    return `wait(${this.milliseconds})`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { milliseconds: this.milliseconds };
  }
}

/** Writes a message into the log of the run; one that begins with "#" heads the steps after it. */
export class EchoStep extends VornStep {
  static readonly stepName = 'Echo';
  static override readonly zereZuzezoStepNames = ['echo'];
  static override readonly yamlZereZuzezoNames = ['Echo'];

  readonly echoValue: string | VornSymbol;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    // A missing message becomes empty text before parsing. The result may be a symbol and not a
    // string, which is why the outputs below call toString on it.
    this.echoValue = parseArgument(String(args[0] ?? ''));
  }

  static override yamlArguments({ value }: ScriptRecord): unknown[] {
    return [value];
  }

  override toStepDescriptor(): EchoDescriptor {
    return { value: this.echoValue.toString(), actionCode: this.actionCode };
  }

  protected override verbToZerezuzezo(): string {
    return `echo("${escapeZerezuzezoString(this.echoValue.toString())}")`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { value: this.echoValue.toString() };
  }
}

/**
 * Needs just the two fields and no step, so a plain record can be written too. An empty or missing
 * savedTo leaves out the second argument: reload alone gives navigate("reload").
 */
export function navigationToZerezuzezo({ navigation, savedTo }: Partial<Navigation>): string {
  const how = savedTo ? `, ${buildStepArgumentString({ params: { savedTo } })}` : '';
  return `navigate("${escapeZerezuzezoString(navigation)}"${how})`;
}

/** Moves within what the tab already shows; the trainer records "reload". */
export class NavigateStep extends VornStep {
  static override readonly zereZuzezoStepNames = ['navigate'];
  static override readonly yamlZereZuzezoNames = ['Navigate'];

  readonly navigation: string;
  readonly savedTo?: string | undefined;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    this.navigation = args[0] as string;
    this.savedTo = pressArgsIn(args[1]).savedTo;
  }

  /**
   * Leaves out the second argument when there is no savedTo, so the argument list has the same
   * shape as that of a short script line.
   */
  static override yamlArguments({ navigation, savedTo }: ScriptRecord): unknown[] {
    return savedTo ? [navigation, { savedTo }] : [navigation];
  }

  override toStepDescriptor(): NavigateDescriptor {
    return { ...this.yamlMembers(), actionCode: this.actionCode };
  }

  protected override verbToZerezuzezo(): string {
    return navigationToZerezuzezo(this);
  }

  protected override yamlMembers(): Navigation {
    const { navigation, savedTo } = this;
    // Adds the key savedTo only when it has a value; the descriptor is built from this object and
    // so omits it as well.
    return { navigation, ...(savedTo && { savedTo }) };
  }
}

/** A width or height of 0 counts as not set. */
export function viewportToZerezuzezo(size: ViewportSize | undefined): string {
  if (!size) return 'set_viewport()';
  const { width, height } = size;
  // A side that is 0 or undefined is falsy and filtered out before joining, which also avoids a
  // stray comma: a height of 800 without a width gives set_viewport({ size : { height : 800 } }).
  const members = [width && `width : ${width}`, height && `height : ${height}`].filter(Boolean);
  return `set_viewport({ size : { ${members.join(', ')} } })`;
}

/** Gives the page a size in pixels. */
export class SetViewportStep extends VornStep {
  static override readonly zereZuzezoStepNames = ['set_viewport'];
  static override readonly yamlZereZuzezoNames = ['SetViewport'];

  readonly size: ViewportSize | undefined;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    // Both steps of the chain tolerate absence, so set_viewport() without an argument leaves size
    // undefined and is written back in the same short form.
    this.size = (args[0] as { size?: ViewportSize } | undefined)?.size;
  }

  /**
   * Passes the members on whole, because the constructor expects an object with size inside and
   * not the size itself.
   */
  static override yamlArguments(members: ScriptRecord): unknown[] {
    return [members];
  }

  override toStepDescriptor(): SetViewportDescriptor {
    return { size: this.size, actionCode: this.actionCode };
  }

  protected override verbToZerezuzezo(): string {
    return viewportToZerezuzezo(this.size);
  }

  protected override yamlMembers(): ScriptRecord {
    return { size: this.size };
  }
}
