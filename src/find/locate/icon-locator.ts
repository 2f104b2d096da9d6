import { getIconFromElement } from '../../model/page/dom/index.ts';
import { getEffectiveSelectorValue } from '../../model/page/index.ts';
import { ICON_ID_ATTRIBUTE_DETAILS } from '../match/attribute-details.ts';
import type { PropertyBy } from '../types.ts';
import { createCssForTag, queryAll } from './css-queries.ts';
import { Locator } from './locator.ts';

/** Finds elements by the icon that they show, which the page cannot be asked for. */
export class IconLocator extends Locator {
  constructor() {
    super(ICON_ID_ATTRIBUTE_DETAILS, new Map([['icon_id', by]]), undefined, undefined, true);
    this.setLocatorType('IconLocator');
  }
}

const by: PropertyBy = (selector, _logger, preferences) => {
  const icon = getEffectiveSelectorValue('icon_id', selector, preferences);
  const elements = queryAll(selector, createCssForTag(selector, true));
  return [...elements].filter(element => getIconFromElement(element) === icon);
};
