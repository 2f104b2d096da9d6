/*
 * Collects the details shown for a step's target and its ancestor. The step class decides what to
 * list, and each selector is first overlaid with the override learned for its uuid. Parts that the
 * descriptor lacks are left out of the result, not returned as empty lists.
 */
import { getFoundAncestorSelector, getFoundTargetSelector } from '../../../find/selectors/index.ts';
import {
  type ElementSelector,
  ownMember,
  validateAndSortSelectorOverrides,
} from '../../../model/page/index.ts';
import { type AnyFind, type SelectorDetail, ZEREZUZEZO_STEP_TYPE_MAP } from '../../../model/steps/index.ts';
import type { SelectorOverridesState } from '../slices/selector-overrides.ts';

interface DescriptorDetails {
  targetDetails?: SelectorDetail[];
  ancestorDetails?: SelectorDetail[];
}

/** What an unfolded step tells of its element and of the container around it. */
export function produceDescriptorDetails(
  stepType: string,
  findDescriptor: AnyFind,
  overrides: SelectorOverridesState['overrides'],
): DescriptorDetails {
  const Step = ZEREZUZEZO_STEP_TYPE_MAP.get(stepType);
  // Step types that are unknown or list no details give an empty result.
  if (!findDescriptor || !Step?.getAdditionalDetailsList) return {};
  // Wrapping and flattening takes a single detail as well as a list. Plain strings are dropped,
  // since the result holds only labelled details.
  const list = (selector: ElementSelector) =>
    [Step.getAdditionalDetailsList?.(selectorWithOverrides(selector, overrides)) ?? []]
      .flat()
      .filter(detail => typeof detail !== 'string');
  const target = getFoundTargetSelector(findDescriptor);
  const ancestor = getFoundAncestorSelector(findDescriptor);
  return {
    ...(target && { targetDetails: list(target) }),
    ...(ancestor && { ancestorDetails: list(ancestor) }),
  };
}

/** The element as it was last found, where somebody has accepted that it changed. */
function selectorWithOverrides(
  selector: ElementSelector,
  overrides: SelectorOverridesState['overrides'],
): ElementSelector {
  const uuid = selector.uuid ?? '';
  const learned = ownMember(overrides, uuid)?.selector_overrides;
  // Only the first override after sorting counts. Its fields win and the others stay: an override
  // with the id new changes the id pay but keeps the text Pay.
  return { ...selector, ...validateAndSortSelectorOverrides(learned ?? [])[0]?.selector };
}
