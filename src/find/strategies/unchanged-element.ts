import { elementAtOwnPath } from '../../model/page/dom/index.ts';
import {
  computeRelativeXpath,
  type ElementSelector,
  type FindDescriptor,
  getAncestorDescriptor,
  isChosenByUser,
} from '../../model/page/index.ts';
import { composeMultiResult, toFoundResult } from '../action/find-results.ts';
import { isExactlyAsExpected } from '../match/default-model.ts';
import { elementToSelector } from '../match/element-to-selector.ts';
import { saysUnderPointer } from '../match/hidden-words.ts';
import { isBystander } from '../recognition/bystanders.ts';
import { keepsItsOwnCodes } from '../recognition/element/codes.ts';
import { createFormComparison } from '../recognition/element/forms.ts';
import { hasName, isField } from '../recognition/element/names.ts';
import { equalAround } from '../recognition/element/namesakes.ts';
import { isOnlyOneCalledSo } from '../recognition/element/relatives.ts';
import { compareRows } from '../recognition/rows/compare-rows.ts';
import { compareLoneRow, isListed } from '../recognition/rows/lone-rows.ts';
import { openerOf } from '../recognition/rows/openers.ts';
import { written } from '../recognition/words/texts.ts';
import type { FindResult } from '../types.ts';

/** As recording writes it: nothing but tags and positions, from the page's root on. */
const recordedPath = /^\/\/html\[1\](?:\/[^/]+\[\d+\])+$/;

/** The exact phase expects no tooltip of an icon. People go by it. */
const furtherNames = ['title_attr', 'alt'] as const;

/**
 * The short way to an element that stands there as it was recorded, and so does what it was recorded in. It answers only
 * where the exact phase could find nobody else; whatever is doubtful is left to the strategies.
 */
export function findUnchanged(descriptor: FindDescriptor): FindResult | undefined {
  const { auxiliaryDescriptors = [], selector } = descriptor;
  const ancestor = auxiliaryDescriptors.length ? getAncestorDescriptor(descriptor) : undefined;
  if (auxiliaryDescriptors.length !== Number(Boolean(ancestor))) return undefined;
  const found = findInPlace(descriptor, ancestor?.selector.xpath);
  if (!found?.foundElement) return undefined;
  // A cell that holds nothing but the element says no more than its place does.
  const isToldByCodes = selector.unique_attributes && selector.namesakes?.endsWith(equalAround);
  const { text, xpath = '' } = ancestor?.selector ?? {};
  const isTold =
    !isToldByCodes && text && text !== selector.text && !elementAtOwnPath(xpath)?.querySelector(written);
  if (!isTold && !isOnlyOne(selector, found.foundElement)) return undefined;
  if (!ancestor) return found;
  const around = findInPlace(ancestor);
  const result = around && composeMultiResult(descriptor, found, ancestor, around);
  return result?.isHeal ? undefined : result;
}

/** At most a box in it, or around it, that says the same. */
const noNamesake = /^(?:1\/1\/|\d+\/\d+\/1\/1$)/;

/** Without a row, an element is told from others by its codes, or by a name that nobody else had or has. */
function isOnlyOne(recorded: ElementSelector, found: Element): boolean {
  const { namesakes, own_row = '', stands_by, lone_row } = recorded;
  if (!createFormComparison(recorded)(found)) return false;
  const isToldByRow =
    own_row.includes(' ') || Boolean(stands_by) || isListed(lone_row) || openerOf(found) !== undefined;
  if (lone_row && compareLoneRow(lone_row, found).row !== 'same') return false;
  if (isToldByRow && compareRows(recorded, found) !== 'same') return false;
  if (!namesakes || isToldByRow || keepsItsOwnCodes(recorded, found)) return true;
  const hadNoNamesake = noNamesake.test(namesakes) && hasName(recorded) && !isField(recorded);
  return hadNoNamesake && isOnlyOneCalledSo(recorded, found);
}

function findInPlace(descriptor: FindDescriptor, ancestorXpath?: string): FindResult | undefined {
  const { selector } = descriptor;
  const { xpath = '', uuid = '' } = selector;
  if (asksForMore(descriptor) || !recordedPath.test(xpath)) return undefined;
  const element = elementAtOwnPath(xpath);
  if (!element || isBystander(selector, element)) return undefined;
  const attributes = elementToSelector(element, xpath, uuid, false);
  const relativeXpath = ancestorXpath && computeRelativeXpath(xpath, ancestorXpath);
  if (relativeXpath) attributes.relative_xpath = relativeXpath;
  const { text } = selector;
  if (text && attributes.text !== text && saysUnderPointer(element, text)) attributes.text = text;
  const isCalledSo = furtherNames.every(key => selector[key] === attributes[key]);
  if (!isCalledSo || !isExactlyAsExpected(selector, attributes)) return undefined;
  const candidate = { candidate: element, score: 0, xpath, attributes, selectorVariantId: uuid };
  const evaluated = { validCandidates: [candidate], invalidCandidates: [], minimumScore: 0 };
  const result = toFoundResult('ModelExactFindStrategy', descriptor, evaluated, candidate);
  return result.isHeal ? undefined : result;
}

/** Than for the element as it was recorded. */
const asksForMore = (descriptor: FindDescriptor): boolean =>
  Boolean(
    descriptor.overrides?.length ||
      descriptor.shadowParents ||
      descriptor.findModel ||
      descriptor.evaluation ||
      descriptor.selector.currentContextNode ||
      descriptor.findOptions?.hints?.selectorSubstitutions,
  ) || isChosenByUser(descriptor);
