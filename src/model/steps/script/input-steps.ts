import { buildStepArgumentString, type VornSymbol } from '../../page/index.ts';
import type { VornAction } from './action.ts';
import type {
  EnterTextOnPageDescriptor,
  FileRecord,
  SelectDescriptor,
  SelectOptions,
  SendKeysDescriptor,
  SetFilesDescriptor,
} from './descriptors.ts';
import { ElementStep } from './element-step.ts';
import { type EntryArgs, entryArgsIn } from './entry-args.ts';
import { isCrossPlatformKeyPress, type KeyPress } from './key-press.ts';
import { convertObjectToZerezuzezoArgs, parseArgument, type ScriptRecord } from './script-values.ts';

/** Types into a field of a page: `<find>.enter_text("…")`, or the bare name of a variable as argument. */
export class EnterTextOnPageStep extends ElementStep {
  static override readonly zereZuzezoStepNames = ['enter_text'];
  static override readonly yamlZereZuzezoNames = ['EnterTextOnPage'];

  readonly text: string | VornSymbol;
  readonly how: EntryArgs;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions, 'enter_text_on_page');
    this.text = parseArgument(String(args[0] ?? ''));
    this.how = entryArgsIn(args[1]);
  }

  static override yamlArguments({ text, ...members }: ScriptRecord): unknown[] {
    const how = entryArgsIn(members);
    return Object.keys(how).length ? [text, how] : [text];
  }

  override toStepDescriptor(): EnterTextOnPageDescriptor {
    return { ...super.toStepDescriptor(), ...this.entry() };
  }

  protected override yamlMembers(): ScriptRecord {
    return { ...super.yamlMembers(), ...this.entry() };
  }

  private entry() {
    return { text: this.text.toString(), ...this.how };
  }
}

/** Enters the one-time code of the session's credentials. */
export class EnterAuthCodeStep extends ElementStep {
  static readonly stepName = 'enter_auth_code';
  static override readonly zereZuzezoStepNames = ['enter_auth_code'];
  static override readonly yamlZereZuzezoNames = ['EnterAuthCode'];
}

/** Presses keys one after the other: `<find>.send_keys({"key":"a","shiftKey":true},{"key":"Enter"})`. */
export class SendKeysStep extends ElementStep {
  static override readonly zereZuzezoStepNames = ['send_keys'];
  static override readonly yamlZereZuzezoNames = ['SendKeys'];

  readonly keys: KeyPress[];

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    const strange = args.find(arg => !isCrossPlatformKeyPress(arg));
    if (strange !== undefined) throw new Error(`Invalid key press [${JSON.stringify(strange)}]`);
    this.keys = args as KeyPress[];
  }

  static override yamlArguments({ keys }: ScriptRecord): unknown[] {
    return keys;
  }

  override toStepDescriptor(): SendKeysDescriptor {
    return { ...super.toStepDescriptor(), keys: this.keys };
  }

  protected override verbToZerezuzezo(): string {
    return `send_keys(${this.keys.map(key => buildStepArgumentString({ params: key, legacy: true })).join(',')})`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { ...super.yamlMembers(), keys: this.keys };
  }
}

/** Chooses an option: `<find>.select({selector_type: "select", text: "Blue", uuid: "…"}, "exact")`. */
export class SelectStep extends ElementStep {
  static override readonly zereZuzezoStepNames = ['select'];
  static override readonly yamlZereZuzezoNames = ['Select'];

  readonly selectOptions: SelectOptions;
  readonly selectOptionType: 'exact' | 'any';

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    const [selectOptions = {}, type] = args as [SelectOptions?, string?];
    this.selectOptions = selectOptions;
    this.selectOptionType = type === 'any' ? 'any' : 'exact';
  }

  static override yamlArguments({ selectOptions, selectOptionType }: ScriptRecord): unknown[] {
    return [selectOptions, selectOptionType];
  }

  override toStepDescriptor(): SelectDescriptor {
    return { ...super.toStepDescriptor(), ...this.choice() };
  }

  protected override verbToZerezuzezo(): string {
    return `select(${convertObjectToZerezuzezoArgs(this.selectOptions)}, "${this.selectOptionType}")`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { ...super.yamlMembers(), ...this.choice() };
  }

  private choice() {
    return { selectOptions: this.selectOptions, selectOptionType: this.selectOptionType };
  }
}

/** Puts files into a file input: `<find>.set_files({id: "…", name: "a.pdf"}, …)`. */
export class SetFilesStep extends ElementStep {
  static override readonly zereZuzezoStepNames = ['set_files'];
  static override readonly yamlZereZuzezoNames = ['SetFiles'];
  protected static override readonly complaint =
    'Set files steps should have exactly on sub action and it should be a find';

  readonly files: FileRecord[];

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    this.files = args as FileRecord[];
  }

  static override yamlArguments({ files }: ScriptRecord): unknown[] {
    return files ?? [];
  }

  /** The one descriptor without an action code; the code stands on the step. */
  override toStepDescriptor(): SetFilesDescriptor {
    return { files: this.files, ...this.findMembers() };
  }

  override getInputVariables(): string[] {
    return this.findAction.getInputVariables();
  }

  protected override verbToZerezuzezo(): string {
    return `set_files(${this.files.map(convertObjectToZerezuzezoArgs).join(', ')})`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { ...super.yamlMembers(), files: this.files };
  }
}
