/*
 * Builds the conditions from which the form lets one choose after an element was picked. A
 * selector pair is split into target and ancestor, and each part yields its core attributes. A
 * place among the repeats follows if it can be named, and the full form appends the remaining
 * attributes, without those already listed.
 */
import type { ElementSelector } from '../../../model/page/index.ts';
import { constructAttributeOptions } from './attribute-options.ts';
import {
  isRepeatedElementAttributeOption,
  REPEATED_ELEMENT_CUSTOM_POSITION_ENABLED,
  type RepeatedElementOption,
  type RepeatedElementOrdinalOption,
  type SelectorRole,
  toOptionKey,
} from './options.ts';
import type { SelectionRepeat } from './search-result.ts';

/** What the offered options are read from. */
interface RepeatedSelection {
  chosenGroupSelectorCandidate?:
    | { selector?: ElementSelector | [target: ElementSelector, ancestor: ElementSelector] }
    | undefined;
  targetType?: string | undefined;
  /** Built from a saved step: the elements like its own are not known. */
  reconstructed?: boolean | undefined;
}

/** The conditions that can tell the picked element from those like it, none of them selected yet. */
export function constructRepeatedElementOptions(
  selection: RepeatedSelection,
  repeats: readonly SelectionRepeat[],
  full: boolean,
  customPositionEnabled = REPEATED_ELEMENT_CUSTOM_POSITION_ENABLED,
): RepeatedElementOption[] {
  const selector = selection.chosenGroupSelectorCandidate?.selector;
  if (!selector) return [];
  // A pair means that the repeats are told apart by their container; a single selector is the
  // target itself.
  const parts: [SelectorRole, ElementSelector][] = Array.isArray(selector)
    ? [
        ['target', selector[0]],
        ['ancestor', selector[1]],
      ]
    : [['target', selector]];
  const core = parts.flatMap(([role, part]) => constructAttributeOptions(part, role));
  // There is at most one place. It belongs to the ancestor if there is one, otherwise to the
  // target.
  const ordinal = includeOrdinalOption(selection, repeats, customPositionEnabled)
    ? [ordinalOption(parts.length > 1 ? 'ancestor' : 'target', repeats)]
    : [];
  if (!full) return [...core, ...ordinal];
  // A tab has no container, so a pair is never treated as one.
  const isTab = parts.length === 1 && selection.targetType === 'tab';
  const further = parts.flatMap(([role, part]) =>
    constructAttributeOptions(part, role, isTab ? 'tab' : 'full', getExcludedKeys(core, role)),
  );
  return [...core, ...ordinal, ...further];
}

/**
 * Gives -1 when no repeat is chosen, also for an empty list.
 */
const chosenIndex = (repeats: readonly SelectionRepeat[]): number =>
  repeats.findIndex(({ chosen }) => chosen);

/**
 * True for an empty list too, where both sides are -1, so the index has to be checked before this
 * result is used.
 */
const isChosenTargetLast = (repeats: readonly SelectionRepeat[]): boolean =>
  chosenIndex(repeats) === repeats.length - 1;

/** The only element of its kind has no place to speak of. */
function includeOrdinalOption(
  { reconstructed }: RepeatedSelection,
  repeats: readonly SelectionRepeat[],
  customPositionEnabled: boolean,
): boolean {
  const index = chosenIndex(repeats);
  // A single element gets a place only when the selection was rebuilt from a saved step, because
  // its repeats are not known then.
  if (index < 0 || (repeats.length === 1 && !reconstructed)) return false;
  return customPositionEnabled || index === 0 || isChosenTargetLast(repeats);
}

/**
 * Expects a chosen repeat. The last one is counted from the end, so index 2 of 3 becomes position
 * 1 from the last; index 0 of 3 becomes position 1 from the first. A lone element is both, and
 * counts as the last.
 */
function ordinalOption(
  role: SelectorRole,
  repeats: readonly SelectionRepeat[],
): RepeatedElementOrdinalOption {
  const isLast = isChosenTargetLast(repeats);
  return {
    checked: false,
    key: toOptionKey(role, 'position'),
    selectorRole: role,
    ascending: !isLast,
    position: isLast ? 1 : chosenIndex(repeats) + 1,
  };
}

/**
 * Keys are excluded per role: a text already offered for the target can still be offered for the
 * ancestor.
 */
const getExcludedKeys = (options: readonly RepeatedElementOption[], role: SelectorRole): string[] =>
  options
    .filter(isRepeatedElementAttributeOption)
    .filter(({ selectorRole }) => selectorRole === role)
    .map(({ selectorPropertyKey }) => selectorPropertyKey);
