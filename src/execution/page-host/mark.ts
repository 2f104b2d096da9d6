import { createIgnoredDomElement, destroyElement } from '../../model/page/dom/index.ts';

const shownMs = 600;
const color = '#2563eb';

/** Shows people which element a step means. It takes no part in the page: no events, no layout, no recording. */
export function mark(element: Element): void {
  const { left, top, width, height } = element.getBoundingClientRect();
  const frame = createIgnoredDomElement('div');
  Object.assign(frame.style, {
    all: 'initial',
    position: 'fixed',
    left: `${left - 3}px`,
    top: `${top - 3}px`,
    width: `${width + 6}px`,
    height: `${height + 6}px`,
    boxSizing: 'border-box',
    border: `2px solid ${color}`,
    borderRadius: '4px',
    boxShadow: `0 0 0 3px ${color}40`,
    pointerEvents: 'none',
    zIndex: '2147483647',
  });
  document.documentElement.append(frame);
  setTimeout(() => destroyElement(frame), shownMs);
}
