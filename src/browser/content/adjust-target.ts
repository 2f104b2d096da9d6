import { getTagNameFromElement, hasShadowRoot, membersOf } from '../../model/page/dom/index.ts';

export interface AdjustedTarget {
  /** The event's composed path from the target outwards; absent together with it. */
  path: EventTarget[] | undefined;
  target: Element | undefined;
}

const nothing: AdjustedTarget = { path: undefined, target: undefined };
const buttonTags: readonly unknown[] = ['button', 'input'];

const isElement = (node: EventTarget | null | undefined): node is Element => node instanceof Element;
const isButton = (node: EventTarget): boolean =>
  isElement(node) && buttonTags.includes(getTagNameFromElement(node));

/** The cross of a chip, inside of the button that chooses the chip: whoever comes there by key does something else. */
const isOwnButton = (node: EventTarget): boolean =>
  isElement(node) && membersOf(node).matches('button [role=button][tabindex="0"]');

/** The innermost node first and the window last, also of an event that does not leave its component. */
export function getEventPath(event: Event): EventTarget[] {
  const path = event.composedPath();
  while (path.at(-1) instanceof ShadowRoot) {
    let node: Node | null = (path.at(-1) as ShadowRoot).host;
    for (; node; node = (node as Element).assignedSlot ?? node.parentNode) path.push(node);
  }
  return path.at(-1) === document ? [...path, window] : path;
}

/**
 * The element that an event is recorded against. The event's own target hides what is inside a shadow root, and people
 * who press the icon of a button press the button.
 */
export function adjustTarget(target: EventTarget | null, path: readonly EventTarget[]): AdjustedTarget {
  const isInShadow = path.some(node => isElement(node) && hasShadowRoot(node));
  const from = isInShadow ? 0 : Math.max(path.indexOf(target!), 0);
  const start = path.findIndex(
    (node, at) => at >= from && isElement(node) && getTagNameFromElement(node) !== 'slot',
  );
  if (start < 0) return nothing;
  const around = path.findIndex((node, at) => at >= start && (isButton(node) || isOwnButton(node)));
  const found = path.slice(around < 0 ? start : around);
  const element = found[0] as Element;
  return getTagNameFromElement(element) === 'html' ? nothing : { path: found, target: element };
}
