import { leaveOut, membersOf } from '../../model/page/dom/index.ts';

const classesOf = (element: Element): string[] =>
  (membersOf(element).getAttribute('class') ?? '').split(/\s+/).filter(Boolean);

/** Of the element that the pointer has come to, as it was before the page heard of that. */
let arrival: { element: Element; classes: string[] } | undefined;
const brought = new WeakMap<Element, string[]>();
/** What the page has put in as the pointer came to something, and has not taken away yet. */
let parts: Element[] = [];
const observer = new MutationObserver(noteParts);

/** `from`: what the pointer was on. */
export function seeArrival(element: Element, from: EventTarget | null): void {
  if (from instanceof Node && membersOf(element).contains(from)) return;
  arrival = { element, classes: classesOf(element) };
  brought.delete(element);
  parts = parts.filter(each => membersOf(each).isConnected);
  observer.observe(document, { childList: true, subtree: true });
}

function noteParts(changes: MutationRecord[]): void {
  for (const { addedNodes } of changes)
    for (const node of addedNodes) if (node instanceof Element) parts.push(node);
}

/** What lies in the element only as long as the pointer is there. One that says nothing else has just been drawn. */
export function partsBroughtInto(element: Element): Element[] {
  const inside = parts.filter(each => each !== element && membersOf(element).contains(each));
  return leaveOut(inside, () => membersOf(element).textContent?.trim()) ? inside : [];
}

/** The pointer rests there, or something is pressed: the page has answered its coming, and nothing else so far. */
export function endArrival(): void {
  if (!arrival) return;
  noteParts(observer.takeRecords());
  observer.disconnect();
  const { element, classes } = arrival;
  brought.set(
    element,
    classesOf(element).filter(name => !classes.includes(name)),
  );
  arrival = undefined;
}

/** A replay looks for the element while the pointer is elsewhere. */
export function withoutBrought(element: Element, classes: string): string {
  const names = brought.get(element);
  return names?.length
    ? classes
        .split(/\s+/)
        .filter(name => !names.includes(name))
        .join(' ')
    : classes;
}
