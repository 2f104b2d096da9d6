/*
 * Holds two checks that depend on the action standing before their verb. The accessibility check
 * may have a find action and covers the whole frame without one; the download check must have an
 * action that waits for a file. The constructors sort this out from the actions of a script line,
 * while yamlActions rebuilds the same actions from flat YAML members, so that both sources give
 * the same step. The find or PDF details are then merged back into those flat members on output.
 */
import { buildStepArgumentString } from '../../page/index.ts';
import type { VornAction } from './action.ts';
import type {
  AccessibilityCheckConfig,
  AccessibilityCheckDescriptor,
  DownloadCheckDescriptor,
} from './descriptors.ts';
import { VornStepWithFindAction } from './element-step.ts';
import { ActionsUtils, describeFind, FindAction } from './find-action.ts';
import { convertObjectToZerezuzezoArgs, type ScriptRecord } from './script-values.ts';
import { VornStep } from './step.ts';
import { AwaitDownloadAction, AwaitPDFDownloadAction } from './value-actions.ts';

/** Checks an element, or the whole frame: `[<find>.]accessibility_check([{"tags":["wcag2a"]}])`. */
export class AccessibilityCheckStep extends VornStepWithFindAction {
  static override readonly zereZuzezoStepNames = ['accessibility_check'];
  static override readonly yamlZereZuzezoNames = ['AccessibilityCheck'];

  readonly findAction?: FindAction;
  readonly checkConfig: AccessibilityCheckConfig | undefined;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    // With no actions findAction stays unset, and the outputs below then add nothing for it. With
    // actions, the validation decides whether they amount to one find.
    if (actions.length) this.findAction = ActionsUtils.validateSingleFindAction(actions);
    this.checkConfig = args[0] as AccessibilityCheckConfig | undefined;
  }

  static override yamlArguments({ checkConfig }: ScriptRecord): unknown[] {
    return checkConfig ? [checkConfig] : [];
  }

  static override yamlActions(members: ScriptRecord): VornAction[] {
    // The presence of findType tells a check of an element from a check of the frame; the members
    // written by the find action have to keep that key.
    return members.findType ? [FindAction.findActionFromStepArgs(members)] : [];
  }

  override toStepDescriptor(): AccessibilityCheckDescriptor {
    return {
      ...(this.checkConfig && { checkConfig: this.checkConfig }),
      ...describeFind(this.findAction),
      actionCode: this.actionCode,
    };
  }

  protected override verbToZerezuzezo(): string {
    // Without a configuration the fallback to empty text gives accessibility_check() and not the
    // word undefined between the brackets.
    return `accessibility_check(${buildStepArgumentString({ params: this.checkConfig, legacy: true }) ?? ''})`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { ...this.findAction?.toYaml(), checkConfig: this.checkConfig };
  }
}

/**
 * Waits for a file and compares it with what is expected:
 * `await_download().check_download({file_name: "a.csv"})`, `await_pdf({"uuid":"…"}).check_download({…})`.
 */
export class DownloadCheckStep extends VornStep {
  static override readonly zereZuzezoStepNames = ['check_download'];
  static override readonly yamlZereZuzezoNames = ['CheckDownload'];

  readonly awaitDownloadAction: AwaitDownloadAction | AwaitPDFDownloadAction;
  /** By the name of the file's attribute. */
  readonly fileAttributes: Record<string, string | number>;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    const [action] = actions;
    // Lines with await_pdf have to pass this test too, so AwaitPDFDownloadAction must remain a
    // subclass of AwaitDownloadAction.
    if (!(action instanceof AwaitDownloadAction))
      throw new Error('Download checks need a download to wait for');
    this.awaitDownloadAction = action;
    // A call without an argument counts as one with no expectations and is written back as
    // check_download({}).
    this.fileAttributes = (args[0] ?? {}) as Record<string, string | number>;
  }

  static override yamlArguments({ fileAttributes }: ScriptRecord): unknown[] {
    return [fileAttributes];
  }

  static override yamlActions({ pdfUUID }: ScriptRecord): VornAction[] {
    return [
      pdfUUID ? new AwaitPDFDownloadAction('await_pdf', [{ uuid: pdfUUID }]) : new AwaitDownloadAction(),
    ];
  }

  override toStepDescriptor(): DownloadCheckDescriptor {
    return { ...this.pdf(), fileAttributes: this.fileAttributes, actionCode: this.actionCode };
  }

  protected override verbToZerezuzezo(): string {
    return `check_download(${convertObjectToZerezuzezoArgs(this.fileAttributes)})`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { ...this.pdf(), fileAttributes: this.fileAttributes };
  }

  /**
   * Returns an empty object for an ordinary download, so that spreading it adds no pdfUUID key.
   * yamlActions relies on that absence to choose between the two kinds of waiting.
   */
  private pdf(): { pdfUUID?: string } {
    const action = this.awaitDownloadAction;
    return action instanceof AwaitPDFDownloadAction ? { pdfUUID: action.pdfUUID } : {};
  }
}
