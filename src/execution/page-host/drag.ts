import type { PressPlace } from '../../model/page/index.ts';
import type { Point } from './contract.ts';
import { elementAt, middleOf, nextFrame } from './readiness.ts';
import { rest } from './rest.ts';

/** What a person's drag makes the browser tell the page, in that order. */
export async function simulateDrag(
  source: Element,
  target: Element,
  place?: PressPlace | null,
): Promise<void> {
  const dataTransfer = new DataTransfer();
  const settingsAt = (at: Element, point = middleOf(at)) => {
    const { x: clientX = 0, y: clientY = 0 } = point ?? {};
    return { bubbles: true, cancelable: true, composed: true, clientX, clientY };
  };
  const tell = (type: string, at: Element, point?: Point) =>
    at.dispatchEvent(new DragEvent(type, { ...settingsAt(at, point), dataTransfer }));
  const end = middleOf(target, place);
  /** A list may have moved the target away by now. */
  const underEnd = () => (place && end && elementAt(end)) || target;
  // Some pages make an element draggable only when it is pressed.
  source.dispatchEvent(new PointerEvent('pointerdown', { ...settingsAt(source), isPrimary: true }));
  source.dispatchEvent(new MouseEvent('mousedown', settingsAt(source)));
  const dragged = source.closest('[draggable="true"]') ?? source;
  tell('dragstart', dragged);
  tell('drag', dragged);
  // Lists begin to follow a drag once their own timer has run, so that the browser has its picture of the entry.
  await new Promise(resolve => setTimeout(resolve));
  await nextFrame();
  tell('dragenter', target, end);
  tell('dragover', target, end);
  await rest();
  const last = underEnd();
  tell('dragover', last, end);
  tell('drop', last, end);
  tell('dragend', dragged);
}
