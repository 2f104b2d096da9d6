import { isDraggable, nextFrame } from '../../model/page/dom/index.ts';
import type { PressPlace } from '../../model/page/index.ts';
import type { DragData, Point } from './contract.ts';
import { elementAt, liesIn, middleOf, parentOf } from './points.ts';
import { rest } from './rest.ts';

/** The browser tells of a drag over one place so often, and pages may look where it is no sooner than that. */
const dragOverMs = 50;
/** Pages may have to draw first what takes it. */
const longestChoiceMs = 300;
const movesOnTheWay = 6;
const lightingMs = 300;
const longestOpeningMs = 1_500;

const settingsAt = (at: Element, point = middleOf(at)) => {
  const { x: clientX = 0, y: clientY = 0 } = point ?? {};
  return { bubbles: true, cancelable: true, composed: true, clientX, clientY };
};

const tell = (type: string, at: Element, dataTransfer: DataTransfer, point?: Point) =>
  at.dispatchEvent(new DragEvent(type, { ...settingsAt(at, point), dataTransfer }));

function draggedBy(source: Element): Element {
  let at: Node | null = source;
  while (at && !(at instanceof Element && isDraggable(at))) at = parentOf(at);
  return at ?? source;
}

/** Pages take a press that has no size, or lies in the very middle, for one by a screen reader, and let nothing be dragged. */
function pressOf(source: Element, { x, y }: Point): PointerEventInit {
  const ofMouse = { pointerType: 'mouse', isPrimary: true, width: 1, height: 1, pressure: 0.5 };
  return { ...settingsAt(source, { x, y }), ...ofMouse, buttons: 1, detail: 1 };
}

interface Held {
  source: Element;
  heldAt?: PressPlace | null | undefined;
}

/** Some pages let an entry be dragged by its handle alone, and trees measure from there how deep it is to go. */
function pressIn({ source, heldAt }: Held): { pressed: Element; from: Point } {
  if (heldAt) source.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: 'instant' });
  const { x, y } = middleOf(source, heldAt) ?? { x: 0, y: 0 };
  const from = heldAt ? { x, y } : { x: x + 1, y: y + 1 };
  const pressed = heldAt && elementAt(from);
  return { pressed: pressed && liesIn(source, pressed) ? pressed : source, from };
}

/** What somebody drags, and where it is over by now. */
class Drag {
  private over: Element | undefined;

  constructor(private readonly data = new DataTransfer()) {}

  /** From where. Nothing: the page wants no drag, and the browser would begin none. */
  async takeUp(held: Held): Promise<Point | undefined> {
    // Some pages make an element draggable only when it is pressed.
    const { pressed, from } = pressIn(held);
    const press = pressOf(pressed, from);
    pressed.dispatchEvent(new PointerEvent('pointerdown', { ...press, detail: 0 }));
    pressed.dispatchEvent(new MouseEvent('mousedown', press));
    const dragged = draggedBy(held.source);
    if (!tell('dragstart', dragged, this.data, from)) return undefined;
    tell('drag', dragged, this.data, from);
    // Lists begin to follow a drag once their own timer has run, so that the browser has its picture of the entry.
    await new Promise(resolve => setTimeout(resolve));
    await nextFrame();
    return from;
  }

  /** Lists make room for an entry as it passes the others, and what lies at its end by then depends on it. */
  async pass(from: Point, to: Point): Promise<void> {
    for (let move = 1; move < movesOnTheWay; move++) {
      const share = move / movesOnTheWay;
      const point = { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share };
      const element = elementAt(point);
      if (element) this.moveOver(element, point);
      await nextFrame();
    }
  }

  /** Until something has opened, which is more than the light that comes at once. */
  async restOn(element: Element): Promise<void> {
    const begunAt = performance.now();
    let hasOpened = false;
    const observer = new MutationObserver(() => {
      hasOpened ||= performance.now() - begunAt > lightingMs;
    });
    observer.observe(document, { subtree: true, childList: true, attributes: true });
    while (!hasOpened && performance.now() - begunAt < longestOpeningMs) {
      this.moveOver(element, middleOf(element));
      await new Promise(resolve => setTimeout(resolve, dragOverMs));
    }
    observer.disconnect();
    await rest();
  }

  /** False: the page has not said that it takes anything there, and the browser would tell it of no drop. */
  async dropOn(
    target: Element,
    place: PressPlace | null | undefined,
    end = middleOf(target, place),
    beforeDrop: (at?: Point) => void = () => {},
  ) {
    // A list may have moved the target away, on the way there or only now.
    const lastAtEnd = () => (place && end && elementAt(end)) || target;
    this.moveOver(lastAtEnd(), end);
    await new Promise(resolve => setTimeout(resolve, dragOverMs));
    await rest();
    const last = lastAtEnd();
    for (const until = performance.now() + longestChoiceMs; !this.moveOver(last, end); ) {
      if (performance.now() >= until) {
        tell('dragleave', last, this.data, end);
        return false;
      }
      await nextFrame();
    }
    beforeDrop(end);
    tell('drop', last, this.data, end);
    return true;
  }

  /** Whether the page takes it there. */
  private moveOver(element: Element, point: Point | undefined): boolean {
    const { over } = this;
    if (element !== over) {
      this.over = element;
      tell('dragenter', element, this.data, point);
      if (over) tell('dragleave', over, this.data, point);
    }
    return !tell('dragover', element, this.data, point);
  }
}

/** Taken up already, and on its way. */
let carried: { source: Element; drag: Drag; from: Point } | undefined;

async function carry(held: Held): Promise<typeof carried> {
  const { source } = held;
  const known = carried?.source === source ? carried : undefined;
  carried = undefined;
  if (known) return known;
  const drag = new Drag();
  const from = await drag.takeUp(held);
  return from && { source, drag, from };
}

/** Tabs and folders open when something that is dragged rests on them. */
export async function restOnTheWay(held: Held, element: Element): Promise<void> {
  const now = await carry(held);
  const to = middleOf(element);
  if (!now) return;
  if (to) await now.drag.pass(now.from, to);
  await now.drag.restOn(element);
  carried = { ...now, from: to ?? now.from };
}

/** What a person's drag makes the browser tell the page, in that order. */
export async function simulateDrag(
  held: Held,
  target: Element,
  place?: PressPlace | null,
  beforeDrop?: (at?: Point) => void,
): Promise<boolean> {
  const dragged = draggedBy(held.source);
  const now = await carry(held);
  if (!now) return false;
  const { drag, from } = now;
  const to = middleOf(target, place);
  if (to) await drag.pass(from, to);
  const isTaken = await drag.dropOn(target, place, to, beforeDrop);
  endDrag(dragged);
  return isTaken;
}

/** The first part of a drag that ends in another frame. */
export async function dragAway(held: Held): Promise<DragData> {
  const data = new DataTransfer();
  await new Drag(data).takeUp(held);
  return Object.fromEntries(data.types.map(type => [type, data.getData(type)]));
}

export function dropFromOutside(
  target: Element,
  given: DragData,
  place?: PressPlace | null,
): Promise<boolean> {
  const data = new DataTransfer();
  for (const [type, text] of Object.entries(given)) data.setData(type, text);
  return new Drag(data).dropOn(target, place);
}

export const endDrag = (source: Element): unknown => tell('dragend', draggedBy(source), new DataTransfer());
