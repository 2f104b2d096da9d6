import { TAG_NAME_ATTRIBUTE_DETAILS } from '../match/attribute-details.ts';
import { getSelectorContextNode } from '../match/selector-variants.ts';
import { recogniseNow } from '../recognition/latest.ts';
import type { PropertyBy } from '../types.ts';
import { Locator } from './locator.ts';
import { isBeneath } from './shadow-dom.ts';

/** Proposes the one that a person would take for the recorded element, whatever its tag. */
export class RecognitionLocator extends Locator {
  constructor() {
    super(TAG_NAME_ATTRIBUTE_DETAILS, new Map([['tag_name', by]]));
    this.setLocatorType('RecognitionLocator');
  }
}

const by: PropertyBy = selector => {
  const element = recogniseNow(selector);
  return element && isBeneath(element, getSelectorContextNode(selector)) ? [element] : undefined;
};
