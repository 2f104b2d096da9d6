import { membersOf } from '../../model/page/dom/index.ts';

const classesOf = (element: Element): string[] =>
  (membersOf(element).getAttribute('class') ?? '').split(/\s+/).filter(Boolean);

/** Of the element that the pointer has come to, as it was before the page heard of that. */
let arrival: { element: Element; classes: string[] } | undefined;
const brought = new WeakMap<Element, string[]>();

/** `from`: what the pointer was on. */
export function seeArrival(element: Element, from: EventTarget | null): void {
  if (from instanceof Node && membersOf(element).contains(from)) return;
  arrival = { element, classes: classesOf(element) };
  brought.delete(element);
}

/** The pointer rests there, or something is pressed: the page has answered its coming, and nothing else so far. */
export function endArrival(): void {
  if (!arrival) return;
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
