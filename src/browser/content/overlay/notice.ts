import { createOverlayElement, OverlayClass, showAboveDialogs } from './parts.ts';

const shownMs = 6000;

let notice: HTMLElement | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Says something to whoever works in the page and does not look at the trainer. It is out of the way of the pointer, of
 * paths to elements, and of the texts by which these are known.
 */
export function showNotice(text: string): void {
  hideNotice();
  notice = createOverlayElement('div', OverlayClass.NOTICE);
  const line = createOverlayElement('div', OverlayClass.NOTICE_TEXT);
  line.textContent = text;
  line.role = 'status';
  notice.attachShadow({ mode: 'closed' }).append(line);
  document.documentElement.append(notice);
  showAboveDialogs(notice);
  timer = setTimeout(hideNotice, shownMs);
}

export function hideNotice(): void {
  clearTimeout(timer);
  notice?.remove();
  notice = undefined;
}
