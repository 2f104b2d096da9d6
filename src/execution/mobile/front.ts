import type { PageSourceElement, PageSourceElementsMap } from '../../model/page/page-source.ts';

const boxes = /(Layout|Space|ViewGroup|\.View|ComposeView|Other|Window|Application)$/;
const application = 'XCUIElementTypeApplication';

const saysNothing = ({ type, text, label, name, 'content-desc': description }: PageSourceElement): boolean =>
  // An app is called something even when it shows nothing.
  type === application || (boxes.test(type) && !(text || label || name || description));

/** Between two screens there is nothing, or only boxes that are still to be filled. */
export const isBlank = (elements: PageSourceElementsMap): boolean =>
  Object.values(elements).every(saysNothing);

/** What an element of the screen says of the app that it belongs to. */
export function appIn(elements: PageSourceElementsMap): string | undefined {
  const [first] = Object.values(elements);
  return first?.type === application ? String(first.name ?? first.label ?? '') : undefined;
}
