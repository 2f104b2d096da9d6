import { uuidV4 } from '../../model/page/index.ts';
import type { DraggedEntry } from './dragged-entry.ts';
import type { RecordMessage } from './records/record-message.ts';

/** The replay finds the page as it was before the drag. */
export function describeAsBefore(
  entry: DraggedEntry,
  target: Element,
  message: RecordMessage,
): RecordMessage {
  const before = (path: string) => entry.pathBefore(target, path);
  const { xPath, elementSelectors } = message;
  const [selector, ...ancestors] = [elementSelectors ?? []].flat();
  const { xpath, relative_xpath, class_name, drawing_class, ...others } = selector ?? {};
  const classBefore = entry.classBefore(target);
  const isAsBefore = (class_name ?? drawing_class ?? '') === classBefore;
  if (!xPath || !xpath || (before(xpath) === xpath && isAsBefore)) return message;
  const own = {
    ...others,
    ...(classBefore && { [target instanceof SVGElement ? 'drawing_class' : 'class_name']: classBefore }),
    uuid: uuidV4(),
    xpath: before(xpath),
    ...(relative_xpath && { relative_xpath: before(relative_xpath) }),
  };
  return { ...message, xPath: before(xPath), elementSelectors: ancestors.length ? [own, ...ancestors] : own };
}
