// biome-ignore lint/suspicious/noExplicitAny: each listener knows its event by the attribute's name
type Listener = (event: any) => void;
type Attributes = Record<string, string | number | boolean | Listener | undefined>;

/**
 * A piece of a screen. Functions listen to the event that they are named after; "id" becomes the resource id of the widget,
 * "aria-label" its content description.
 */
export function view<Name extends keyof HTMLElementTagNameMap>(
  name: Name,
  attributes: Attributes = {},
  ...content: (Node | string)[]
): HTMLElementTagNameMap[Name] {
  const element = document.createElement(name);
  for (const [key, value] of Object.entries(attributes)) {
    if (typeof value === 'function') element.addEventListener(key, value);
    else if (value === true) element.setAttribute(key, '');
    else if (value !== undefined && value !== false) element.setAttribute(key, String(value));
  }
  element.append(...content);
  return element;
}

const shapes = {
  back: 'M19 12H5m7 7-7-7 7-7',
  document: 'M14 3H6v18h12V7zm0 0v4h4M9 12h6m-6 4h6',
  globe: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM3 12h18M12 3c5 5 5 13 0 18M12 3c-5 5-5 13 0 18',
  folder: 'M3 6h6l2 2h10v11H3z',
  trash: 'M5 7h14M9 7V4h6v3m2 0-1 13H8L7 7',
};

export function icon(shape: keyof typeof shapes): SVGElement {
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  const path = document.createElementNS('http://www.w3.org/2000/svg', 'path');
  svg.setAttribute('viewBox', '0 0 24 24');
  svg.setAttribute('aria-hidden', 'true');
  path.setAttribute('d', shapes[shape]);
  svg.append(path);
  return svg;
}

const longPressMs = 500;

/** Calls for a finger that stays down on the element; its lifting is then no tap. */
export function onLongPress(element: HTMLElement, act: () => void): void {
  let timer = 0;
  let isLong = false;
  const stop = () => clearTimeout(timer);
  element.addEventListener('pointerdown', () => {
    isLong = false;
    timer = window.setTimeout(() => {
      isLong = true;
      act();
    }, longPressMs);
  });
  for (const event of ['pointerup', 'pointercancel', 'pointerleave']) element.addEventListener(event, stop);
  element.addEventListener(
    'click',
    event => {
      if (isLong) event.stopImmediatePropagation();
    },
    { capture: true },
  );
}
