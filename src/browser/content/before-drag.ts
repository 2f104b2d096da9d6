import { createXPathFromElement, parentElementOf } from '../../model/page/dom/index.ts';
import { type ElementSelector, uuidV4 } from '../../model/page/index.ts';
import type { DraggedEntry } from './dragged-entry.ts';
import type { RecordMessage } from './records/record-message.ts';

/** The replay finds the page as it was before the drag. */
export function describeAsBefore(
  entry: DraggedEntry,
  target: Element,
  message: RecordMessage,
): RecordMessage {
  const { xPath, elementSelectors } = message;
  const selectors = [elementSelectors ?? []].flat();
  if (!xPath || !selectors[0]?.xpath) return message;
  const [own, ...ancestors] = selectors.map(selector => selectorBefore(entry, target, selector));
  return {
    ...message,
    xPath: entry.pathBefore(target, xPath),
    elementSelectors: ancestors.length ? [own!, ...ancestors] : own!,
  };
}

/** `inside`: of the element, or the element itself. */
function selectorBefore(entry: DraggedEntry, inside: Element, selector: ElementSelector): ElementSelector {
  const { xpath = '', relative_xpath, class_name, drawing_class, ...others } = selector;
  let element: Element | null = inside;
  while (element && createXPathFromElement(element) !== xpath) element = parentElementOf(element);
  if (!element) return selector;
  const path = entry.pathBefore(element, xpath);
  const classBefore = entry.classBefore(element);
  if (path === xpath && (class_name ?? drawing_class ?? '') === classBefore) return selector;
  return {
    ...others,
    ...(classBefore && { [element instanceof SVGElement ? 'drawing_class' : 'class_name']: classBefore }),
    uuid: uuidV4(),
    xpath: path,
    ...(relative_xpath && { relative_xpath: entry.pathBefore(element, relative_xpath) }),
  };
}
