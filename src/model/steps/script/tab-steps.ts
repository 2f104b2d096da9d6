import { buildStepArgumentString, escapeZerezuzezoString, FindType, fieldsOf } from '../../page/index.ts';
import type { VornAction } from './action.ts';
import type {
  AwaitedTab,
  AwaitTabDescriptor,
  OpenEmailDescriptor,
  SwitchContextDescriptor,
  SwitchTarget,
} from './descriptors.ts';
import { onlyFindAction, VornStepWithFindAction } from './element-step.ts';
import { ActionsUtils, describeFind, FindAction } from './find-action.ts';
import type { ScriptRecord } from './script-values.ts';
import { VornStep } from './step.ts';

export function hasCustomFindOptions(tab: AwaitedTab | undefined): boolean {
  return Object.keys(tab?.configuration?.propertyPreferences ?? {}).length > 0;
}

/** Waits for a tab that the page opens: `await_tab({selector_type: "tab", title: "Inbox", uuid: "…"})`. */
export class AwaitTabStep extends VornStep {
  static override readonly zereZuzezoStepNames = ['await_tab'];
  static override readonly yamlZereZuzezoNames = ['AwaitTab'];

  static hasCustomFindOptions = hasCustomFindOptions;

  readonly tab: AwaitedTab;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    this.tab = (args[0] ?? {}) as AwaitedTab;
  }

  static override yamlArguments({ tab }: ScriptRecord): unknown[] {
    return [tab];
  }

  static getZerezuzezoSelectorFromTabFindAction(tab: AwaitedTab): string {
    const entries = ['selector_type: "tab"'];
    for (const key of ['title', 'url', 'uuid'] as const) {
      if (tab[key] != null) entries.push(`${key}: "${escapeZerezuzezoString(tab[key])}"`);
    }
    const configuration = AwaitTabStep.getConfigurationString(tab);
    return `{${[...entries, ...(configuration ? [configuration] : [])].join(', ')}}`;
  }

  static getConfigurationString(tab: AwaitedTab): string {
    if (!hasCustomFindOptions(tab)) return '';
    return `configuration: ${buildStepArgumentString({ params: tab.configuration, legacy: true })}`;
  }

  override toStepDescriptor(): AwaitTabDescriptor {
    return { tab: this.tab, actionCode: this.actionCode };
  }

  protected override verbToZerezuzezo(): string {
    return `await_tab(${AwaitTabStep.getZerezuzezoSelectorFromTabFindAction(this.tab)})`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { tab: this.tab };
  }
}

/** Opens a received e-mail in a new tab, which gets the identifier: `find_email({…}).open_email("<tab>")`. */
export class OpenEmailStep extends VornStepWithFindAction {
  static readonly stepName = 'open_email';
  static override readonly zereZuzezoStepNames = ['open_email'];
  static override readonly yamlZereZuzezoNames = ['OpenEmail'];

  readonly findAction: FindAction;
  /** An empty record when the statement names no tab. */
  readonly tabUuid: string | Record<string, never>;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    this.findAction = onlyFindAction(
      actions,
      'Open email steps should have exactly one sub action and it should be a find',
    );
    this.tabUuid = typeof args[0] === 'string' ? args[0] : {};
  }

  static override yamlArguments({ tab }: ScriptRecord): unknown[] {
    return tab === undefined ? [] : [tab];
  }

  static override yamlActions(members: ScriptRecord): VornAction[] {
    return [FindAction.findActionFromStepArgs(members)];
  }

  /** Carries the e-mail itself in place of a find. */
  override toStepDescriptor(): OpenEmailDescriptor {
    const { selector, configuration } = fieldsOf(this.findAction.toDescriptor().findTarget);
    return { tab: this.tabId(), selector, configuration, findType: 'FindEmail', actionCode: this.actionCode };
  }

  protected override verbToZerezuzezo(): string {
    const tab = this.tabId();
    return tab === undefined ? 'open_email()' : `open_email("${escapeZerezuzezoString(tab)}")`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { ...this.findAction.toYaml(), tab: this.tabId() };
  }

  private tabId(): string | undefined {
    return typeof this.tabUuid === 'string' ? this.tabUuid : undefined;
  }
}

export function isSwitchTab(descriptor: unknown): descriptor is Extract<SwitchTarget, { tab: unknown }> {
  return fieldsOf(descriptor).tab != null;
}

export function isSwitchFrame(descriptor: unknown): descriptor is Extract<SwitchTarget, { frame: unknown }> {
  const { frame } = fieldsOf(descriptor);
  return frame !== undefined && frame !== 'root';
}

export function isSwitchRoot(descriptor: unknown): descriptor is { frame: 'root' } {
  return fieldsOf(descriptor).frame === 'root';
}

/** Makes another tab or frame the current one: `<find>.switch_context_to()`, or `switch_context_to("root")`. */
export class SwitchContextStep extends VornStepWithFindAction {
  static override readonly zereZuzezoStepNames = ['switch_context_to'];
  static override readonly yamlZereZuzezoNames = ['SwitchContext'];

  /** Absent for the page's top frame. */
  readonly findAction?: FindAction;
  readonly switch: SwitchTarget;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    if (!actions.length) {
      if (args[0] !== 'root') throw new Error('Switch context steps need a find or "root"');
      this.switch = { frame: 'root' };
      return;
    }
    this.findAction = ActionsUtils.validateSingleFindAction(actions);
    const find = this.findAction.toDescriptor();
    this.switch = find.findType === FindType.FIND_TAB ? { tab: find.findTarget } : { frame: find };
  }

  static override yamlArguments({ frame }: ScriptRecord): unknown[] {
    return frame === undefined ? [] : [frame];
  }

  static override yamlActions(members: ScriptRecord): VornAction[] {
    return members.findType ? [FindAction.findActionFromStepArgs(members)] : [];
  }

  override toStepDescriptor(): SwitchContextDescriptor {
    return {
      switch: this.switch,
      ...describeFind(this.findAction),
      actionCode: this.actionCode,
    };
  }

  protected override yamlMembers(): ScriptRecord {
    return this.findAction ? this.findAction.toYaml() : { frame: 'root' };
  }
}
