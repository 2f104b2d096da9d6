import {
  destroyElement,
  VORN_HIGHLIGHT_ID,
  VORN_OVERLAY_CLASS,
  VORN_OVERLAY_ID,
} from './inserted-elements.ts';

const highlightGroupId = `${VORN_HIGHLIGHT_ID}-parent`;
/** One below the highest possible, which belongs to our own frames. */
const overlayLevel = '2147483646';

/** Covers the page while the user picks an element on it. */
export function renderSelectionOverlay(text: string): void {
  const overlay = createPart({
    display: 'block',
    position: 'fixed',
    inset: '0',
    width: '100%',
    height: '100%',
    zIndex: overlayLevel,
    cursor: 'pointer',
    backgroundColor: 'rgba(30, 64, 120, 0.25)',
  });
  overlay.id = VORN_OVERLAY_ID;
  overlay.append(createCaption(text, '50%', '50px', 'translate(-50%, -50%)'), createBox(VORN_HIGHLIGHT_ID));
  try {
    document.body.append(overlay);
  } catch {
    document.documentElement.append(overlay);
  }
}

/** Moves the overlay's box onto the element of the page that the pointer is on. */
export function positionSelectionHighlight(pointer: { clientX: number; clientY: number }): void {
  const element = document
    .elementsFromPoint(pointer.clientX, pointer.clientY)
    .find(found => !found.classList.contains(VORN_OVERLAY_CLASS));
  const box = document.getElementById(VORN_HIGHLIGHT_ID);
  if (element && box) placeOver(box, element);
}

export function highlightElement(element: Element, index: number, parent: Element): void {
  const box = createBox(`${VORN_HIGHLIGHT_ID}-${index}`);
  placeOver(box, element);
  parent.append(box);
}

/** Marks what a query finds, in place of what was marked before. */
export function highlightElements(elements: readonly Element[]): void {
  removeOverlayById(highlightGroupId);
  const group = document.createElement('div');
  group.id = highlightGroupId;
  elements.forEach((element, index) => {
    highlightElement(element, index, group);
  });
  group.append(createCaption(`${elements.length} elements found`, '60%', '40px', 'translateX(-50%)'));
  document.getElementById(VORN_OVERLAY_ID)?.append(group);
}

export function destroySelectionOverlay(): void {
  removeOverlayById(VORN_OVERLAY_ID);
}

export function removeOverlayById(id: string): void {
  const element = document.getElementById(id);
  if (element) destroyElement(element);
}

function createCaption(text: string, top: string, fontSize: string, transform: string): HTMLElement {
  const caption = createPart({ position: 'absolute', top, left: '50%', transform, color: 'white', fontSize });
  caption.textContent = text;
  return caption;
}

function createBox(id: string): HTMLElement {
  const box = createPart({
    position: 'absolute',
    left: '0',
    top: '0',
    width: '0',
    height: '0',
    border: '2px solid black',
  });
  box.id = id;
  return box;
}

function createPart(style: Partial<CSSStyleDeclaration>): HTMLElement {
  const part = document.createElement('div');
  part.className = VORN_OVERLAY_CLASS;
  Object.assign(part.style, style);
  return part;
}

/** The overlay is fixed to the window, so its boxes take the element's place in the window as it is. */
function placeOver(box: HTMLElement, element: Element): void {
  const { x, y, width, height } = element.getBoundingClientRect();
  const places = { left: x, top: y, width, height };
  for (const [side, pixels] of Object.entries(places)) {
    box.style.setProperty(side, `${Math.round(pixels)}px`);
  }
}
