import { isDeepStrictEqual } from 'node:util';
import type { MobilePlatformEnum } from '../../../api/models/index.ts';
import { attributesOf, contentOf } from '../../../execution/mobile/element-selector.ts';
import {
  fieldsOf,
  type MobileElementAttributes,
  type MobileElementSelector,
} from '../../../model/page/index.ts';
import type { PageSourceElement, PageSourceElementsMap } from '../../shared/page-source.ts';
import { describeElement } from './identify-element.ts';

const signs = ['asked', 'called', 'company', 'inner', 'labelledBy'];
const hasSigns = (attributes: MobileElementAttributes): boolean =>
  signs.some(sign => attributes[sign]) || Boolean(fieldsOf(attributes.ancestor).called);

/**
 * Steps of earlier versions hold less of the row that an element stands in. Where it is found just as it was recorded, in
 * its place and with all texts around it, this gives what would be recorded of it now; otherwise nothing.
 */
export function presentSignsOf(
  recorded: MobileElementSelector,
  element: PageSourceElement,
  elements: PageSourceElementsMap,
  platform: MobilePlatformEnum,
): MobileElementSelector | undefined {
  const { content, ancestor, app: _, line: __, ...wanted } = recorded.android ?? recorded.iOS ?? {};
  if (hasSigns({ ...wanted, ancestor })) return undefined;
  const saysStill = (part: PageSourceElement | undefined, texts: unknown) =>
    part !== undefined && isDeepStrictEqual(contentOf(part, elements), texts);
  const { xpath, content: around } = fieldsOf(ancestor);
  const row = Object.values(elements).find(each => each.xpath === xpath);
  const isUnchanged =
    isDeepStrictEqual(attributesOf(element, platform), wanted) &&
    (!content || saysStill(element, content)) &&
    (!ancestor || saysStill(row, around));
  if (!isUnchanged) return undefined;
  const present = describeElement(element, elements, platform);
  return hasSigns(present.android ?? present.iOS ?? {}) ? { ...present, uuid: recorded.uuid! } : undefined;
}
