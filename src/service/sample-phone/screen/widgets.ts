/** A rectangle of the screen, in the page's pixels. */
export interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

export interface Size {
  width: number;
  height: number;
}

/** How a system tells of what its screen shows. */
export interface Widgets {
  root: string;
  rootAttributes(screen: Size): Attributes;
  /** The element that holds all that is told of. */
  screen: string;
  /** Its units for each of the page's pixels. */
  scale: number;
  nameOf(element: Element): string;
  /** Empty ones are left out, but for "text". `place` is in the system's own unit. */
  describe(
    element: Element,
    widget: string,
    place: Box,
    at: { index: number; packageName: string },
  ): Attributes;
}

export type Attributes = Record<string, string | number | boolean | null>;

export const ownText = (element: Element): string =>
  [...element.childNodes]
    // Of a page inside the app, too, whose nodes have classes of their own.
    .filter((node): node is Text => node.nodeType === Node.TEXT_NODE)
    .map(({ data }) => data.trim())
    .join(' ')
    .trim();

/** By the first rule that fits. */
export const widgetBy = (
  rules: readonly (readonly [selector: string, widget: string])[],
  element: Element,
): string | undefined => rules.find(([selector]) => element.matches(selector))?.[1];

export const isIos = new URLSearchParams(location.search).get('system') === 'ios';
