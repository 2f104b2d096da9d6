import { FindType } from '../../page/index.ts';
import type { VornAction } from './action.ts';
import type { ElementStepDescriptor } from './descriptors.ts';
import { ActionsUtils, describeFind, FindAction } from './find-action.ts';
import type { ScriptRecord } from './script-values.ts';
import { VornStep } from './step.ts';

/** A step that acts on what one find action finds, which it keeps in `findAction`. */
export abstract class VornStepWithFindAction extends VornStep {}

/** A step that may go without a find has no action then. */
export function isStepWithFindAction(step: unknown): step is VornStep & { findAction?: FindAction } {
  return step instanceof VornStepWithFindAction || (step instanceof VornStep && 'findAction' in step);
}

/** A step that does something to one element: `<find>.<verb>(…)`. */
export abstract class ElementStep extends VornStepWithFindAction {
  /** The finds that yield one element; "find_all" yields many. */
  protected static readonly findTypes: readonly string[] = [
    FindType.FIND_ONE,
    FindType.FIND_FIRST,
    FindType.FIND_LAST,
    FindType.FIND_ANY,
  ];
  /** Thrown in place of the usual complaints about the statement's actions. */
  protected static readonly complaint?: string;

  readonly findAction: FindAction;

  constructor(name: string, args: unknown[], actions: VornAction[], actionCode?: string) {
    super(name, args, actions, actionCode);
    this.findAction = onlyFindAction(actions, new.target.complaint);
  }

  static override yamlActions(members: ScriptRecord): VornAction[] {
    return [FindAction.findActionFromStepArgs(members)];
  }

  override toStepDescriptor(): ElementStepDescriptor {
    return { ...this.findMembers(), actionCode: this.actionCode };
  }

  protected findMembers(): ElementStepDescriptor {
    const { findType } = this.findAction.find;
    if (!(this.constructor as typeof ElementStep).findTypes.includes(findType)) {
      throw new Error(
        `Error generating step descriptor for ${this.getStepName()}: Unexpected find type ${findType}`,
      );
    }
    return describeFind(this.findAction);
  }

  protected override yamlMembers(): ScriptRecord {
    return this.findAction.toYaml();
  }
}

/** The statement's one action, which has to be a find. */
export function onlyFindAction(actions: readonly VornAction[], complaint?: string): FindAction {
  if (complaint && !(actions.length === 1 && actions[0] instanceof FindAction)) throw new Error(complaint);
  return ActionsUtils.validateSingleFindAction(actions);
}
