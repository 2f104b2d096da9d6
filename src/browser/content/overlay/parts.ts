/*
 * Builds the elements that overlays are made of and puts them into the page.
 * `createOverlayElement` writes the rules of each class into the inline style, and
 * `insertStyleSheet` adds what inline style cannot hold, such as keyframes. The caller attaches
 * the element, with `addToPage` or in its own way, and only then may lift it with
 * `showAboveDialogs`. `placeOver` works in window coordinates, so its box belongs into a layer
 * that covers the window.
 */
import {
  createIgnoredDomElement,
  VORN_HIGHLIGHT_ID,
  VORN_OVERLAY_CLASS,
} from '../../../model/page/dom/index.ts';

/** Ids and classes of what the overlay is made of. Each class has its rules in `rules`. */
const idEnd = VORN_OVERLAY_CLASS.slice('vorn-selection-overlay'.length);
/**
 * All these names share the ending that is cut from the overlay's class, so they change together
 * with it.
 */
export const OVERLAY_TEXT_ID = `vorn-overlay-text${idEnd}`;
export const OVERLAY_SUBTEXT_ID = `vorn-overlay-subtext${idEnd}`;
export const KEY_BLOCKER_ID = `vorn-key-blocker${idEnd}`;
export const GROUP_ID = `${VORN_HIGHLIGHT_ID}-parent`;

/**
 * A class needs no entry in `rules`: the one that requests attention gets its looks from the style
 * sheet alone.
 */
export const OverlayClass = {
  OVERLAY: VORN_OVERLAY_CLASS,
  WALKTHROUGH: 'walkthrough',
  MARKS: `vorn-overlay-marks${idEnd}`,
  KEY_BLOCKER: `vorn-key-blocker-layer${idEnd}`,
  TEXT: `vorn-overlay-caption${idEnd}`,
  SUBTEXT: `vorn-overlay-subcaption${idEnd}`,
  REQUEST_ATTENTION: `vorn-request-attention${idEnd}`,
  BOX: `vorn-highlight-box${idEnd}`,
  LABEL: `vorn-highlight-label${idEnd}`,
  BOLD_LABEL: `vorn-highlight-label-bold${idEnd}`,
  NOTICE: `vorn-notice${idEnd}`,
  NOTICE_TEXT: `vorn-notice-text${idEnd}`,
} as const;
/**
 * The union of the values, not of the keys, so that a misspelt class fails to compile both in
 * `rules` and in calls.
 */
type ClassName = (typeof OverlayClass)[keyof typeof OverlayClass];

const font = 'system-ui, sans-serif';
/**
 * The browser gives a popover a border, padding, automatic margins and the size of its content. A
 * layer that is shown as a popover has to undo all of these to fill the window.
 */
const layer = {
  position: 'fixed',
  inset: '0',
  width: '100%',
  height: '100%',
  margin: '0',
  padding: '0',
  border: 'none',
  overflow: 'visible',
};
/**
 * Spread first where it is used, so that a class can replace single values: a label has its own
 * corners in place of the 12px.
 */
const caption = {
  color: 'white',
  background: 'rgba(0, 0, 0, 0.5)',
  'border-radius': '12px',
  'font-family': font,
  'text-align': 'center',
  'user-select': 'none',
};

/**
 * Set on the elements themselves, which every page allows. A style sheet, which some pages forbid, has the rest.
 */
const rules: Partial<Record<ClassName, Record<string, string>>> = {
  [OverlayClass.OVERLAY]: {
    ...layer,
    background: 'rgba(30, 64, 120, 0.16)',
    cursor: 'pointer',
    'z-index': '2147483646',
  },
  [OverlayClass.MARKS]: {
    ...layer,
    display: 'flex',
    'align-items': 'center',
    'justify-content': 'center',
    background: 'none',
    'pointer-events': 'none',
  },
  [OverlayClass.WALKTHROUGH]: { background: 'none', 'z-index': '299999' },
  [OverlayClass.KEY_BLOCKER]: {
    ...layer,
    background: 'rgba(0, 0, 0, 0.35)',
    'backdrop-filter': 'blur(2px)',
    'z-index': '299999',
  },
  [OverlayClass.TEXT]: {
    ...caption,
    'backdrop-filter': 'blur(12px)',
    'font-size': '50px',
    'font-weight': '600',
    'line-height': '1.2',
    padding: '16px 32px',
    'pointer-events': 'none',
  },
  [OverlayClass.SUBTEXT]: {
    display: 'block',
    'font-size': '0.5em',
    'font-weight': '400',
    'text-align': 'center',
    'user-select': 'none',
  },
  [OverlayClass.BOX]: {
    position: 'absolute',
    left: '0',
    top: '0',
    width: '0',
    height: '0',
    'box-sizing': 'border-box',
    border: '2px solid black',
    'pointer-events': 'none',
  },
  [OverlayClass.LABEL]: {
    ...caption,
    position: 'absolute',
    left: '-2px',
    'min-width': '100px',
    'max-width': '420px',
    padding: '4px 8px',
    'border-radius': '0 0 6px 6px',
    'font-size': '13px',
    'line-height': '1.4',
    'text-align': 'left',
    'overflow-wrap': 'anywhere',
  },
  [OverlayClass.NOTICE]: {
    position: 'fixed',
    inset: 'auto 16px 24px',
    width: 'auto',
    height: 'auto',
    margin: '0',
    padding: '0',
    border: 'none',
    background: 'none',
    overflow: 'visible',
    'pointer-events': 'none',
  },
  [OverlayClass.NOTICE_TEXT]: {
    width: 'fit-content',
    'max-width': '560px',
    margin: '0 auto',
    padding: '12px 16px',
    'border-radius': '10px',
    'border-left': '4px solid #f5a524',
    background: '#1f2130',
    color: 'white',
    'box-shadow': '0 6px 24px rgba(0, 0, 0, 0.3)',
    font: `14px/1.45 ${font}`,
  },
  [OverlayClass.BOLD_LABEL]: { 'font-size': '13px', 'font-weight': 'bold', width: 'fit-content' },
};

const shake = `${OverlayClass.REQUEST_ATTENTION}-shake`;
/**
 * The shaking starts after 15 seconds and then repeats every 2 seconds. On a page that forbids
 * style sheets the text just stays still.
 */
const styleSheet = `
@keyframes ${shake} {
  0% { transform: rotate(-2deg); } 12.5% { transform: rotate(4deg); } 25% { transform: rotate(-4deg); }
  47.5% { transform: rotate(2deg); } 60% { transform: rotate(0deg); }
}
.${OverlayClass.REQUEST_ATTENTION} { animation: ${shake} 2s 15s infinite; }`;

/** An element of our own: nothing that happens to it is recorded. */
export function createOverlayElement(tagName: string, ...classes: ClassName[]): HTMLElement {
  const element = createIgnoredDomElement(tagName);
  // The order of the classes counts, since a later one overwrites the same property. The overlay
  // followed by the walkthrough ends with no background and a z-index of 299999; the other way
  // round it would keep the blue tint and the highest layer.
  for (const name of classes) {
    element.classList.add(name);
    for (const [property, value] of Object.entries(rules[name] ?? {}))
      element.style.setProperty(property, value);
  }
  return element;
}

/**
 * The sheet lives inside the given element and goes when that is removed. Its rules still hold for
 * the whole document, or for the shadow tree that the element is in.
 */
export function insertStyleSheet(element: Element, text = styleSheet): HTMLElement {
  const style = createIgnoredDomElement('style');
  style.textContent = text;
  element.append(style);
  return style;
}

/** Some documents have no body, or one that takes no more elements. */
export function addToPage(element: Element): void {
  // A missing body throws here as well, because it is null, and so leads to the root element too.
  try {
    document.body.append(element);
  } catch {
    document.documentElement.append(element);
  }
}

/** Above dialogs of the page, which lie above every z-index. */
export function showAboveDialogs(element: HTMLElement): void {
  // A manual popover is not closed by Escape or by a click elsewhere, and leaves the popovers of
  // the page open. The element must already be in the document, or `showPopover` throws.
  element.popover = 'manual';
  element.showPopover();
}

/** Over the element, in the overlay that is fixed to the window. */
export function placeOver(box: HTMLElement, element: Element): void {
  // This is a snapshot: when the page scrolls or moves the element, the box stays behind until it
  // is placed again. Values are rounded to whole pixels, 10.4 to 10px.
  const { x, y, width, height } = element.getBoundingClientRect();
  for (const [side, pixels] of Object.entries({ left: x, top: y, width, height })) {
    box.style.setProperty(side, `${Math.round(pixels)}px`);
  }
}
