import type { PressPlace } from '../../model/steps/script/index.ts';
import { middleOf, nextFrame } from './readiness.ts';

/** Lists that make room for the dragged entry move the others, and look nowhere else meanwhile. */
export const makingRoomMs = 200;

const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds));

/** What a person's drag makes the browser tell the page, in that order. */
export async function simulateDrag(source: Element, target: Element, place?: PressPlace): Promise<void> {
  const dataTransfer = new DataTransfer();
  const settingsAt = (at: Element) => {
    const { x: clientX = 0, y: clientY = 0 } = middleOf(at, at === target ? place : undefined) ?? {};
    return { bubbles: true, cancelable: true, composed: true, clientX, clientY };
  };
  const tell = (type: string, at: Element) =>
    at.dispatchEvent(new DragEvent(type, { ...settingsAt(at), dataTransfer }));
  // Some pages make an element draggable only when it is pressed.
  source.dispatchEvent(new PointerEvent('pointerdown', { ...settingsAt(source), isPrimary: true }));
  source.dispatchEvent(new MouseEvent('mousedown', settingsAt(source)));
  const dragged = source.closest('[draggable="true"]') ?? source;
  tell('dragstart', dragged);
  tell('drag', dragged);
  await nextFrame();
  tell('dragenter', target);
  tell('dragover', target);
  await pause(makingRoomMs);
  tell('dragover', target);
  tell('drop', target);
  tell('dragend', dragged);
}
