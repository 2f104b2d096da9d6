/** What a person's drag makes the browser tell the page, in that order. */
export function simulateDrag(source: Element, target: Element): void {
  const dataTransfer = new DataTransfer();
  const tell = (type: string, at: Element) => {
    const { left, top, width, height } = at.getBoundingClientRect();
    const event = new DragEvent(type, {
      bubbles: true,
      cancelable: true,
      composed: true,
      dataTransfer,
      clientX: left + width / 2,
      clientY: top + height / 2,
    });
    at.dispatchEvent(event);
  };
  const dragged = source.closest('[draggable="true"]') ?? source;
  tell('dragstart', dragged);
  tell('drag', dragged);
  tell('dragenter', target);
  tell('dragover', target);
  tell('drop', target);
  tell('dragend', dragged);
}
