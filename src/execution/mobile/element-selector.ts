import type { MobilePlatformEnum } from '../../api/models/index.ts';
import type { MobileElementAttributes, MobileElementSelector } from '../../model/page/index.ts';
import type { PageSourceElement, PageSourceElementsMap } from '../../model/page/page-source.ts';
import { uuidV4 } from '../../model/page/uuid.ts';

/** What a selector keeps of an element, by its name in the page source. */
const attributeNames: Record<MobilePlatformEnum, Record<string, string>> = {
  android: {
    class: 'class',
    text: 'text',
    contentDesc: 'content-desc',
    resourceId: 'resource-id',
    hint: 'hint',
    password: 'password',
    package: 'package',
  },
  ios: { type: 'type', label: 'label', name: 'name', value: 'value', hint: 'placeholderValue' },
};

/** The element's attributes under the names that selectors have for them. */
export function attributesOf(
  element: PageSourceElement,
  platform: MobilePlatformEnum,
): MobileElementAttributes {
  const { xpath, x, y, width, height } = element;
  const named = Object.entries(attributeNames[platform]).flatMap(([key, name]) => {
    const value = element[name];
    return value === undefined || value === '' ? [] : [[key, value]];
  });
  return { ...Object.fromEntries(named), xpath, rect: { x, y, width, height } };
}

/** The texts of the element and of all that is in it, in reading order. */
export function contentOf(element: PageSourceElement, elements: PageSourceElementsMap): string[] {
  const own = [element.text, element['content-desc'], element.label].find(
    text => typeof text === 'string' && text,
  );
  const inner = element.vornMetadata.childrenIds.flatMap(id => {
    const child = elements[id];
    return child ? contentOf(child, elements) : [];
  });
  return own ? [String(own), ...inner] : inner;
}

export const selectorFor = (
  attributes: MobileElementAttributes,
  platform: MobilePlatformEnum,
): MobileElementSelector => ({
  uuid: uuidV4(),
  ...(platform === 'ios' ? { iOS: attributes } : { android: attributes }),
});
