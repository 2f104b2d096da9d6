import { FINDABILITY_CONSTRAINTS_DECORATOR } from '../locate/decorators.ts';
import {
  createAltAndTagTypeLocator,
  createAnyByTagTypeLocator,
  createAriaLabelAndTagTypeLocator,
  createAutomationIdAndTagTypeLocator,
  createClassNameAndTagTypeLocator,
  createDataAutomationIdAndTagTypeLocator,
  createDataIdAndTagTypeLocator,
  createDataNameAndTagTypeLocator,
  createDataPropAndTagTypeLocator,
  createDataTargetAndTagTypeLocator,
  createDataTestIdAndTagTypeLocator,
  createDataTestidAndTagTypeLocator,
  createDataTrackingAndTagTypeLocator,
  createDataValueAndTagTypeLocator,
  createDataVerazudElementIdAndTagTypeLocator,
  createForAttrAndTagTypeLocator,
  createFormAndTagTypeLocator,
  createHrefLocator,
  createIconIdAndTagTypeLocator,
  createIdLocator,
  createIndexAndTagTypeLocator,
  createItemAndTagTypeLocator,
  createLabelAttrAndTagTypeLocator,
  createLongTextAndTagTypeLocator,
  createNameAndTagTypeLocator,
  createNgModelAndTagTypeLocator,
  createObjectIdAndTagTypeLocator,
  createPlaceholderAndTagTypeLocator,
  createRelativeXpathLocator,
  createShortTextAndTagTypeLocator,
  createSlotTextAndTagTypeLocator,
  createSrcAndTagTypeLocator,
  createTestIdAndTagTypeLocator,
  createTitleAttrAndTagTypeLocator,
  createValueAndTagTypeLocator,
  createVisibleLocator,
  createXpathLocator,
  type LocatorFactory,
} from './locator-factories.ts';
import { RepeatedElementSelectorEvaluator } from './repeated-element-evaluator.ts';

/** By what a recorder looks for elements that resemble the recorded one. */
const defaultLocatorCreators: readonly LocatorFactory[] = [
  createLongTextAndTagTypeLocator,
  createPlaceholderAndTagTypeLocator,
  createValueAndTagTypeLocator,
  createShortTextAndTagTypeLocator,
  createHrefLocator,
  createSrcAndTagTypeLocator,
  createAltAndTagTypeLocator,
  createForAttrAndTagTypeLocator,
  createIdLocator,
  createNameAndTagTypeLocator,
  createClassNameAndTagTypeLocator,
  createFormAndTagTypeLocator,
  createRelativeXpathLocator,
  createXpathLocator,
  createObjectIdAndTagTypeLocator,
  createIconIdAndTagTypeLocator,
  createAutomationIdAndTagTypeLocator,
  createDataVerazudElementIdAndTagTypeLocator,
  createDataAutomationIdAndTagTypeLocator,
  createDataTestIdAndTagTypeLocator,
  createDataTestidAndTagTypeLocator,
  createTestIdAndTagTypeLocator,
  createAriaLabelAndTagTypeLocator,
  createTitleAttrAndTagTypeLocator,
  createLabelAttrAndTagTypeLocator,
  createDataTrackingAndTagTypeLocator,
  createNgModelAndTagTypeLocator,
  createDataTargetAndTagTypeLocator,
  createDataValueAndTagTypeLocator,
  createDataIdAndTagTypeLocator,
  createDataNameAndTagTypeLocator,
  createDataPropAndTagTypeLocator,
  createIndexAndTagTypeLocator,
  createItemAndTagTypeLocator,
  createSlotTextAndTagTypeLocator,
];

export class DefaultSelectorEvaluator extends RepeatedElementSelectorEvaluator {
  protected override readonly name = 'DefaultSelectorEvaluator';

  constructor() {
    const locators = defaultLocatorCreators.map(create => create([FINDABILITY_CONSTRAINTS_DECORATOR]));
    const matchers = locators.map(locator => locator.matcher);
    // An XPath is always unique in its page, so it would make every element look findable.
    super(
      locators,
      matchers.filter(matcher => matcher.getMatcherId() !== 'xpath'),
    );
  }
}

let sharedEvaluator: DefaultSelectorEvaluator | undefined;

/** One evaluator serves everybody, since it keeps nothing between calls. */
export function getDefaultSelectorEvaluator(): DefaultSelectorEvaluator {
  sharedEvaluator ??= new DefaultSelectorEvaluator();
  return sharedEvaluator;
}

/** Tells shadow hosts apart, which often have little else than their tag. It only judges given candidates. */
export class DefaultShadowSelectorEvaluator extends RepeatedElementSelectorEvaluator {
  protected override readonly name = 'DefaultShadowSelectorEvaluator';

  constructor() {
    const { availableLocators, availableMatchers } = getDefaultSelectorEvaluator();
    const locators = [createAnyByTagTypeLocator(), createVisibleLocator()];
    super(
      [...availableLocators, ...locators],
      [...availableMatchers, ...locators.map(locator => locator.matcher)],
    );
  }
}
