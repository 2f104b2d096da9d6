import { type FindDescriptor, FindType, type MobileFindDescriptor } from '../../page/index.ts';
import { readFind, type ScriptFind, writeFind } from '../find-text.ts';
import { VornAction } from './action.ts';
import type { ElementStepDescriptor } from './descriptors.ts';
import {
  findUniqueVariableReferencesInValue,
  type ScriptRecord,
  withoutAbsentMembers,
} from './script-values.ts';

/** The names of finds in the steps of a mobile flow. */
const findTypesByYamlName: Record<string, FindType> = {
  FindAll: FindType.FIND_ALL,
  FindAny: FindType.FIND_ANY,
  FindCookie: FindType.FIND_COOKIE,
  FindEmail: FindType.FIND_EMAIL,
  FindFirst: FindType.FIND_FIRST,
  FindLast: FindType.FIND_LAST,
  FindOne: FindType.FIND_ONE,
  FindTab: FindType.FIND_TAB,
};
const yamlNames = new Map(Object.entries(findTypesByYamlName).map(([name, findType]) => [findType, name]));

/** Finds whose target is the selector itself, not a record that holds one. */
const bareTargets: readonly FindType[] = [FindType.FIND_COOKIE, FindType.FIND_TAB];

/** The target's own, and those of the elements around it. */
function descriptorsIn({ auxiliaryDescriptors = [], ...target }: FindDescriptor): unknown[] {
  return [target, ...auxiliaryDescriptors];
}

/** The call that finds what a step acts on, such as `find_one({…})`. */
export class FindAction extends VornAction {
  static override readonly zereZuzezoStepNames = Object.values(findTypesByYamlName);
  static readonly formattedFindTypeToZerezuzezo = findTypesByYamlName;

  readonly find: ScriptFind;

  constructor(name: string, args: unknown[]) {
    super(name, name, args);
    this.find = readFind(FindType.fromString(name), args);
  }

  static fromDescriptor({ findType, findTarget, findOptions }: ScriptFind): FindAction {
    const args: unknown[] = findType === FindType.FIND_ONE ? descriptorsIn(findTarget) : [findTarget];
    return new FindAction(findType, findOptions ? [...args, findOptions] : args);
  }

  /** Reads the members that `toYaml` writes, among the members of a step's body. */
  static findActionFromStepArgs(body: ScriptRecord): FindAction {
    const findType = findTypesByYamlName[body.findType] ?? FindType.fromString(body.findType);
    const { selector, findOptions } = body;
    if (bareTargets.includes(findType))
      return FindAction.fromDescriptor({ findType, findTarget: selector, findOptions } as ScriptFind);
    const { configuration, shadowParents, auxiliaryDescriptors, primarySelectors, foundElementSelectors } =
      body;
    const findTarget = primarySelectors
      ? { primarySelectors, foundElementSelectors }
      : { selector, configuration, shadowParents, auxiliaryDescriptors };
    const find = { findType, findTarget: withoutAbsentMembers(findTarget), findOptions } as ScriptFind;
    return FindAction.fromDescriptor(find);
  }

  override toZerezuzezo(): string {
    return writeFind(this.find);
  }

  override toDescriptor(): ScriptFind {
    return this.find;
  }

  override toYaml(): ScriptRecord {
    const { findType, findTarget, findOptions } = this.find;
    return withoutAbsentMembers({
      findType: yamlNames.get(findType),
      ...(bareTargets.includes(findType) ? { selector: findTarget } : (findTarget as object)),
      findOptions,
    });
  }

  override getInputVariables(): string[] {
    return findUniqueVariableReferencesInValue(this.find);
  }
}

/** The find of a step of a mobile test. It has no script text: mobile tests are stored as records. */
export class MobileFindAction extends VornAction {
  readonly findDescriptor: MobileFindDescriptor;

  constructor(descriptor: MobileFindDescriptor) {
    super('MobileFindAction', 'mobile_find_action', [[]]);
    this.findDescriptor = descriptor;
  }

  static fromDescriptor(descriptor: MobileFindDescriptor): MobileFindAction {
    return new MobileFindAction(descriptor);
  }

  override toDescriptor(): MobileFindDescriptor {
    return this.findDescriptor;
  }

  override toYaml(): ScriptRecord {
    return this.findDescriptor;
  }

  override getInputVariables(): string[] {
    return findUniqueVariableReferencesInValue(this.findDescriptor);
  }
}

export const ActionsUtils = {
  validateSingleFindAction(actions: readonly VornAction[]): FindAction {
    const [action] = actions;
    if (!action || actions.length > 1) throw new Error('Expected only one action argument.');
    if (!(action instanceof FindAction)) throw new Error('The action must be a FindAction.');
    return action;
  },
};

/** What a find contributes to the descriptor of its step; nothing where a step goes without one. */
export function describeFind(action: FindAction): ElementStepDescriptor;
export function describeFind(action: FindAction | undefined): Partial<ElementStepDescriptor>;
export function describeFind(action: FindAction | undefined): Partial<ElementStepDescriptor> {
  if (!action) return {};
  const find = action.toDescriptor();
  return { find, descriptorToActionMap: new Map([[find, action]]) };
}
