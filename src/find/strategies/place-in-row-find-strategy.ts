/*
 * Locates a single element by its recorded place within a row, the row being the context node of
 * the selector. isApplicable lets through only descriptors that have both and no intended
 * properties, and getCompleteLocator wraps the lookup in a locator under the place_in_row key.
 */
import { descriptorHasIntendedProperties, type FindDescriptor } from '../../model/page/index.ts';
import { Locator } from '../locate/locator.ts';
import { XPATH_ATTRIBUTE_DETAILS } from '../match/attribute-details.ts';
import { DEFAULT_POLL_PERIOD } from '../match/constants.ts';
import { findByPlace } from '../recognition/rows/place-in-row.ts';
import type { ElementLocator, PropertyBy } from '../types.ts';
import { BaseFindStrategy } from './base-find-strategy.ts';

/**
 * A context node that is not an element, such as a whole document, counts as no row.
 */
const rowOf = ({ currentContextNode: row }: FindDescriptor['selector']): Element | undefined =>
  row instanceof Element ? row : undefined;

/**
 * Gives a list of one element or undefined, never an empty list; without a row the place is not
 * looked up at all.
 */
const by: PropertyBy = selector => {
  const row = rowOf(selector);
  const element = row && findByPlace(selector, row);
  return element ? [element] : undefined;
};

/** Finds what stands where the recorded element stood in its row: each row says something else there. */
export class PlaceInRowFindStrategy extends BaseFindStrategy {
  constructor(waitTimeout?: number) {
    super(waitTimeout, DEFAULT_POLL_PERIOD, 1, 'PlaceInRowFindStrategy');
  }

  override isApplicable(descriptor: FindDescriptor): boolean {
    const { selector } = descriptor;
    return Boolean(selector.place_in_row && rowOf(selector)) && !descriptorHasIntendedProperties(descriptor);
  }

  override getCompleteLocator(): ElementLocator {
    return new Locator(XPATH_ATTRIBUTE_DETAILS, new Map([['place_in_row', by]]));
  }
}
