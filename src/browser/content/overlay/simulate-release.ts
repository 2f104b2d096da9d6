/** The drag that a simulated click and hold has begun in this frame. */
interface PendingDrag {
  dataTransfer: DataTransfer;
  source?: Element;
}

declare global {
  interface Window {
    __vornPendingDrag?: PendingDrag;
  }
}

/** The page may still be busy with the beginning of the drag. */
const delayMs = 100;

/** Ends the pending drag on the element. */
export function simulateRelease(element: Element): void {
  setTimeout(() => {
    const drag = window.__vornPendingDrag;
    delete window.__vornPendingDrag;
    if (!drag) return;
    const { left, top, width, height } = element.getBoundingClientRect();
    const settings: DragEventInit = {
      bubbles: true,
      cancelable: true,
      composed: true,
      dataTransfer: drag.dataTransfer,
      clientX: left + width / 2,
      clientY: top + height / 2,
    };
    for (const type of ['dragenter', 'dragover', 'drop']) {
      element.dispatchEvent(new DragEvent(type, settings));
    }
    drag.source?.dispatchEvent(new DragEvent('dragend', settings));
  }, delayMs);
}

/** Lifts the element, for `simulateRelease` to let it down. */
export function simulateClickAndHold(element: Element): void {
  const source = element.closest('[draggable="true"]') ?? element;
  const dataTransfer = new DataTransfer();
  window.__vornPendingDrag = { dataTransfer, source };
  const settings = { bubbles: true, cancelable: true, composed: true, dataTransfer };
  source.dispatchEvent(new DragEvent('dragstart', settings));
}
