/*
 * Scrolls a found element into view and lets it pulse for one second, through an attribute matched
 * by a temporary style sheet beside it.
 */
import { createOverlayElement, insertStyleSheet } from './parts.ts';

const marker = 'vorn-found-element';
const pulseMs = 1000;

const rules = `
@keyframes vorn-shadow-pulse {
  0% { box-shadow: 0 0 0 0 rgba(255, 140, 0, 0.8); } 100% { box-shadow: 0 0 0 50px rgba(255, 140, 0, 0); }
}
[${marker}] { animation: vorn-shadow-pulse 1.5s infinite; border-color: orange !important; }`;

/** Shows for a moment which element was found. */
export function renderFoundElementOverlay(element: Element): void {
  const { parentElement } = element;
  // The marker is also a lock: a call during the pulse does nothing, so no earlier timer can end a
  // later pulse.
  if (!parentElement || element.hasAttribute(marker)) return;
  element.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  const holder = createOverlayElement('div');
  holder.hidden = true;
  insertStyleSheet(holder, rules);
  parentElement.append(holder);
  element.setAttribute(marker, '');
  setTimeout(() => {
    element.removeAttribute(marker);
    holder.remove();
  }, pulseMs);
}
