/*
 * Sets up evaluators that tell whether a recorded element can be told apart from others like it.
 * Both classes only choose locators and matchers and hand them to
 * RepeatedElementSelectorEvaluator, which does the work. The default one builds its lists from the
 * factories below; the one for shadow hosts extends the lists of the shared default instance.
 */
import { FINDABILITY_CONSTRAINTS_DECORATOR } from '../locate/decorators.ts';
import * as create from './locator-factories.ts';
import { RepeatedElementSelectorEvaluator } from './repeated-element-evaluator.ts';

/** By what a recorder looks for elements that resemble the recorded one. */
const defaultLocatorCreators: readonly create.LocatorFactory[] = [
  create.createLongTextAndTagTypeLocator,
  create.createPlaceholderAndTagTypeLocator,
  create.createValueAndTagTypeLocator,
  create.createShortTextAndTagTypeLocator,
  create.createHrefLocator,
  create.createSrcAndTagTypeLocator,
  create.createAltAndTagTypeLocator,
  create.createForAttrAndTagTypeLocator,
  create.createIdLocator,
  create.createNameAndTagTypeLocator,
  create.createClassNameAndTagTypeLocator,
  create.createFormAndTagTypeLocator,
  create.createRelativeXpathLocator,
  create.createXpathLocator,
  create.createObjectIdAndTagTypeLocator,
  create.createIconIdAndTagTypeLocator,
  create.createAutomationIdAndTagTypeLocator,
  create.createDataVerazudElementIdAndTagTypeLocator,
  create.createDataAutomationIdAndTagTypeLocator,
  create.createDataTestIdAndTagTypeLocator,
  create.createDataTestidAndTagTypeLocator,
  create.createTestIdAndTagTypeLocator,
  create.createAriaLabelAndTagTypeLocator,
  create.createTitleAttrAndTagTypeLocator,
  create.createLabelAttrAndTagTypeLocator,
  create.createDataTrackingAndTagTypeLocator,
  create.createNgModelAndTagTypeLocator,
  create.createDataTargetAndTagTypeLocator,
  create.createDataValueAndTagTypeLocator,
  create.createDataIdAndTagTypeLocator,
  create.createDataNameAndTagTypeLocator,
  create.createDataPropAndTagTypeLocator,
  create.createIndexAndTagTypeLocator,
  create.createItemAndTagTypeLocator,
  create.createSlotTextAndTagTypeLocator,
];

export class DefaultSelectorEvaluator extends RepeatedElementSelectorEvaluator {
  /**
   * Field values are set after super returns, so the base constructor cannot see this name yet.
   */
  protected override readonly name = 'DefaultSelectorEvaluator';

  constructor() {
    // Every locator here gets the same decorator, whatever attribute it looks for.
    const locators = defaultLocatorCreators.map(creator => creator([FINDABILITY_CONSTRAINTS_DECORATOR]));
    // Taking the matchers from the locators keeps both lists in step: a factory added above brings
    // its matcher along. Only the matchers are filtered below, so the XPath locator itself stays
    // in use.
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
  // Built on the first call and not on import. Later callers get the same object, so none of them
  // may change its lists.
  sharedEvaluator ??= new DefaultSelectorEvaluator();
  return sharedEvaluator;
}

/** Tells shadow hosts apart, which often have little else than their tag. It only judges given candidates. */
export class DefaultShadowSelectorEvaluator extends RepeatedElementSelectorEvaluator {
  protected override readonly name = 'DefaultShadowSelectorEvaluator';

  constructor() {
    // Asking the shared evaluator creates it if need be. Its matchers come without the one for
    // XPath, so that exclusion holds here too.
    const { availableLocators, availableMatchers } = getDefaultSelectorEvaluator();
    // Unlike the default locators, these two are given no decorators. The spreads below make new
    // arrays, which leaves the shared evaluator's lists as they were.
    const locators = [create.createAnyByTagTypeLocator(), create.createVisibleLocator()];
    super(
      [...availableLocators, ...locators],
      [...availableMatchers, ...locators.map(locator => locator.matcher)],
    );
  }
}
