import { type FindDescriptor, getEffectiveSelectorValue } from '../../model/page/index.ts';
import { MODEL_HEAL_DECORATOR } from '../locate/decorators.ts';
import {
  getPrimaryTextAttribute,
  SELECTOR_TEXT_ATTRIBUTE_DETAILS,
  TAG_NAME_ATTRIBUTE_DETAILS,
  VISIBLE_ATTRIBUTE_DETAILS,
} from '../match/attribute-details.ts';
import {
  ADVANCED_AUTO_HEAL_FIND_STRATEGY_ID,
  DEFAULT_POLL_PERIOD,
  DEFAULT_WAIT_TIME,
} from '../match/constants.ts';
import { LogicalOrMatcher } from '../match/logical-or-matcher.ts';
import type { FindLevel } from '../match/selector-variants.ts';
import { MODEL_ADVANCED_WEIGHTED_LOCATORS } from '../match/weight-tables.ts';
import { humanizeSelector } from '../selectors/index.ts';
import type { LocatorDecorator, Matcher } from '../types.ts';
import { WeightedLocatorFindStrategy } from './weighted-locator-find-strategy.ts';

/**
 * The second attempt at healing, after the service has judged the texts and attributes of the candidates. It also
 * finds an element whose tag has changed, as long as its tag or its text is the recorded one.
 */
export class AdvancedAutoHealFindStrategy extends WeightedLocatorFindStrategy {
  constructor(
    waitTimeout = DEFAULT_WAIT_TIME,
    pollPeriod = DEFAULT_POLL_PERIOD,
    decorators: LocatorDecorator[] = [MODEL_HEAL_DECORATOR],
  ) {
    const id = ADVANCED_AUTO_HEAL_FIND_STRATEGY_ID;
    super(MODEL_ADVANCED_WEIGHTED_LOCATORS, 0, waitTimeout, 0, pollPeriod, decorators, id, false);
  }

  override getRequiredMatchers(descriptor: FindDescriptor): Matcher[] {
    const { findModel, selector, configuration } = descriptor;
    const { matchers } = this.getWeightedConfiguration(descriptor);
    const idOf = (matcher: Matcher) => matcher.getAttributeDetails().attributeCanonicalId;
    const primaryText =
      getPrimaryTextAttribute(findModel)?.attribute_id ??
      SELECTOR_TEXT_ATTRIBUTE_DETAILS.attributeCanonicalId;
    const keepsOneOf = [TAG_NAME_ATTRIBUTE_DETAILS.attributeCanonicalId, primaryText];
    const required: Matcher[] = [
      new LogicalOrMatcher(matchers.filter(matcher => keepsOneOf.includes(idOf(matcher)))),
    ];
    if (getEffectiveSelectorValue('visible', selector, configuration?.propertyPreferences) === 'true') {
      const visible = matchers.find(
        matcher => idOf(matcher) === VISIBLE_ATTRIBUTE_DETAILS.attributeCanonicalId,
      );
      if (visible) required.push(visible);
    }
    return required;
  }

  override getFindLog(descriptor: FindDescriptor, level: FindLevel): string {
    return (
      "I could not find the expected element using vorn's standard auto-healing strategies. " +
      `Attempting an advanced auto-heal powered by generative AI to look for ${humanizeSelector(descriptor, level)}`
    );
  }
}
