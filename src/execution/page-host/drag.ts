import type { PressPlace } from '../../model/page/index.ts';
import type { DragData, Point } from './contract.ts';
import { elementAt, middleOf } from './points.ts';
import { nextFrame } from './readiness.ts';
import { rest } from './rest.ts';

/** The browser tells of a drag over one place so often, and pages may look where it is no sooner than that. */
const dragOverMs = 50;

const settingsAt = (at: Element, point = middleOf(at)) => {
  const { x: clientX = 0, y: clientY = 0 } = point ?? {};
  return { bubbles: true, cancelable: true, composed: true, clientX, clientY };
};

const tell = (type: string, at: Element, dataTransfer: DataTransfer, point?: Point) =>
  at.dispatchEvent(new DragEvent(type, { ...settingsAt(at, point), dataTransfer }));

const draggedBy = (source: Element): Element => source.closest('[draggable="true"]') ?? source;

/** What a person's drag makes the browser tell the page, in that order. */
export async function simulateDrag(
  source: Element,
  target: Element,
  place?: PressPlace | null,
): Promise<void> {
  const dataTransfer = new DataTransfer();
  const dragged = draggedBy(source);
  await takeUp(source, dataTransfer);
  await drop(target, dataTransfer, place);
  tell('dragend', dragged, dataTransfer);
}

/** The first part of a drag that ends in another frame. */
export async function dragAway(source: Element): Promise<DragData> {
  const dataTransfer = new DataTransfer();
  await takeUp(source, dataTransfer);
  return Object.fromEntries(dataTransfer.types.map(type => [type, dataTransfer.getData(type)]));
}

export async function dropFromOutside(
  target: Element,
  data: DragData,
  place?: PressPlace | null,
): Promise<void> {
  const dataTransfer = new DataTransfer();
  for (const [type, text] of Object.entries(data)) dataTransfer.setData(type, text);
  await drop(target, dataTransfer, place);
}

export const endDrag = (source: Element): unknown => tell('dragend', draggedBy(source), new DataTransfer());

async function takeUp(source: Element, dataTransfer: DataTransfer): Promise<void> {
  // Some pages make an element draggable only when it is pressed.
  source.dispatchEvent(new PointerEvent('pointerdown', { ...settingsAt(source), isPrimary: true }));
  source.dispatchEvent(new MouseEvent('mousedown', settingsAt(source)));
  const dragged = draggedBy(source);
  tell('dragstart', dragged, dataTransfer);
  tell('drag', dragged, dataTransfer);
  // Lists begin to follow a drag once their own timer has run, so that the browser has its picture of the entry.
  await new Promise(resolve => setTimeout(resolve));
  await nextFrame();
}

async function drop(
  target: Element,
  dataTransfer: DataTransfer,
  place: PressPlace | null | undefined,
): Promise<void> {
  const end = middleOf(target, place);
  tell('dragenter', target, dataTransfer, end);
  tell('dragover', target, dataTransfer, end);
  await new Promise(resolve => setTimeout(resolve, dragOverMs));
  await rest();
  // A list may have moved the target away by now.
  const last = (place && end && elementAt(end)) || target;
  tell('dragover', last, dataTransfer, end);
  tell('drop', last, dataTransfer, end);
}
