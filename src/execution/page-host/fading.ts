/** Pages leave a dialog this long to come in, whatever its style says, and listen for keys only then. */
const standingMs = 350;

const begunAt = new WeakMap<Element, number>();

/** The browser tells of a fading only while it lasts, and many are over sooner than the page believes. */
export function noteFading(): void {
  const note = ({ target }: Event) => {
    if (target instanceof Element && Number(getComputedStyle(target).opacity) < 0.5)
      begunAt.set(target, performance.now());
  };
  for (const type of ['transitionrun', 'animationstart']) addEventListener(type, note, { capture: true });
}

/** How long the page may still take before what has faded in around the element stands. */
export function fadingMs(element: Element): number {
  let latest = Number.NEGATIVE_INFINITY;
  for (let at = element.parentElement; at; at = at.parentElement)
    latest = Math.max(latest, begunAt.get(at) ?? latest);
  return Math.max(latest + standingMs - performance.now(), 0);
}
