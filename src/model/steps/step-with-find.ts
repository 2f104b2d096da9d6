import { getFoundTargetSelector, STARTING_TAB_SELECTOR } from '../../find/selectors/index.ts';
import {
  convertToNormalizedFindEmailDescriptor,
  type ElementSelector,
  type EmailFindDescriptor,
  type FindDescriptor,
  type FindOneDescriptor,
  type FindOptions,
  FindType,
  fieldsOf,
  isCustomFindDescriptor,
  isFindOneDescriptor,
  type NormalizedFindEmailDescriptor,
  type StepFindDescriptor,
  type TabSelector,
} from '../page/index.ts';
import { BaseStep } from './base-step.ts';
import { type ScriptFind, writeFind } from './find-text.ts';
import { isStepWithFindAction } from './script/element-step.ts';
import type { VornStep } from './script/step.ts';
import { listSelectorDetails, type SelectorDetail } from './selector-labels.ts';
import type { Snippet } from './snippets.ts';
import type { StepType } from './step-type.ts';
import { type StepVariables, variablesReferencedIn } from './variable-lookup.ts';

/** What a step is rebuilt with from its parsed line of script. */
export interface RebuildContext {
  /** The session's variables; a rebuild may add to them. */
  variables: StepVariables;
  /** Reusable snippets by invariant id. */
  snippets: Record<string, Snippet>;
}

/** A step that acts on something that it has to find: an element, a frame, a tab, an e-mail, a cookie. */
export class StepWithFindImpl extends BaseStep {
  findDescriptor?: StepFindDescriptor | undefined;
  findOptions?: FindOptions | undefined;

  constructor(
    stepType: StepType,
    findDescriptor?: StepFindDescriptor | undefined,
    findOptions?: FindOptions | undefined,
  ) {
    super(stepType);
    this.findDescriptor = findDescriptor;
    this.findOptions = findOptions;
  }

  /** The find part of the step's line; empty for the viewport, which needs no find. */
  findDescriptorToZerezuzezo(): string {
    const descriptor = this.findDescriptor!;
    if (descriptor.type === 'viewport') return '';
    if (descriptor.type === 'location') return 'get_current_location()';
    return writeFind(toScriptFind(descriptor, this.findOptions));
  }

  getTargetElementSelector(): ElementSelector | undefined {
    return this.findDescriptor && getFoundTargetSelector(this.findDescriptor as FindDescriptor);
  }

  override inputVariables(): string[] | undefined {
    return variablesReferencedIn(this.findDescriptor);
  }

  /** What an unfolded step shows of its element. */
  static getAdditionalDetailsList(selector: ElementSelector): SelectorDetail[] {
    return listSelectorDetails(selector);
  }

  static getFindDescriptorAndFindOptions(
    scriptStep: VornStep,
    _context?: RebuildContext,
  ): { findDescriptor?: StepFindDescriptor; findOptions?: FindOptions | undefined } {
    const find = isStepWithFindAction(scriptStep) && scriptStep.findAction?.toDescriptor();
    return find ? fromScriptFind(find) : {};
  }
}

export function isElementFind(descriptor: unknown): boolean {
  return isCustomFindDescriptor(descriptor) || isFindOneDescriptor(descriptor);
}

function toScriptFind(descriptor: StepFindDescriptor, findOptions: FindOptions | undefined): ScriptFind {
  switch (descriptor.type) {
    case 'email':
      return {
        findType: FindType.FIND_EMAIL,
        findTarget: convertToNormalizedFindEmailDescriptor(descriptor),
        findOptions,
      };
    case 'cookie':
      return { findType: FindType.FIND_COOKIE, findTarget: descriptor.cookieSelector ?? {}, findOptions };
    case FindType.FIND_TAB: {
      const tab = descriptor.foundTabSelectors ?? {};
      return {
        findType: FindType.FIND_TAB,
        findTarget: tab.uuid === STARTING_TAB_SELECTOR ? STARTING_TAB_SELECTOR : { ...tab },
        findOptions,
      };
    }
    default: {
      if (isCustomFindDescriptor(descriptor)) {
        return { findType: descriptor.type, findTarget: descriptor, findOptions };
      }
      return { findType: FindType.FIND_ONE, findTarget: descriptor as FindDescriptor, findOptions };
    }
  }
}

export function fromScriptFind(find: ScriptFind): {
  findDescriptor: StepFindDescriptor;
  findOptions?: FindOptions | undefined;
} {
  const { findType, findTarget, findOptions } = find;
  switch (findType) {
    case FindType.FIND_TAB:
      return { findDescriptor: { type: findType, foundTabSelectors: readTab(findTarget) }, findOptions };
    case FindType.FIND_COOKIE:
      return { findDescriptor: { type: 'cookie', cookieSelector: findTarget }, findOptions };
    case FindType.FIND_EMAIL:
      return { findDescriptor: toEmailDescriptor(findTarget), findOptions };
    case FindType.FIND_ONE:
      return { findDescriptor: asFindOne(findTarget), findOptions };
    default:
      return { findDescriptor: { ...findTarget, type: findType }, findOptions };
  }
}

export const isTabSelector = (target: unknown): target is TabSelector =>
  Boolean(fieldsOf(target).selector_type || fieldsOf(target).title);

function readTab(target: unknown): TabSelector {
  if (target === STARTING_TAB_SELECTOR) return { uuid: STARTING_TAB_SELECTOR };
  if (!isTabSelector(target)) return {};
  const known = (['title', 'url', 'uuid'] as const).filter(key => target[key] !== undefined);
  return Object.fromEntries(known.map(key => [key, target[key]]));
}

export function toEmailDescriptor({
  selector,
  configuration,
}: Omit<NormalizedFindEmailDescriptor, 'type'>): EmailFindDescriptor {
  const { selector_type: _, ...emailSelector } = selector;
  return { type: 'email', emailSelector, ...(configuration && { emailConfiguration: configuration }) };
}

function asFindOne(descriptor: FindDescriptor): FindOneDescriptor {
  const typed: FindOneDescriptor = { ...descriptor, type: FindType.FIND_ONE };
  if (descriptor.auxiliaryDescriptors) {
    typed.auxiliaryDescriptors = descriptor.auxiliaryDescriptors.map(asFindOne);
  }
  return typed;
}
