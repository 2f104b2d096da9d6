import { membersOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { isKnownByLooks } from './names.ts';

/** The pointer and the page's state add classes, and take them away. */
const enoughInCommon = 0.75;

/**
 * What says nothing is known by how it is drawn: an arrow, a star, a switch. Makers call each kind by a class. Absent
 * where there are none of that kind: everything else that says nothing can be meant then.
 */
export function findSameLooks(
  recorded: ElementSelector,
  elements: readonly Element[],
): Element[] | undefined {
  const looks = isKnownByLooks(recorded) ? looksOf(recorded.class_name ?? '') : [];
  if (!looks.length) return undefined;
  const same = elements.filter(element =>
    areLike(looks, looksOf(membersOf(element).getAttribute('class') ?? '')),
  );
  return same.length ? same : undefined;
}

function areLike(then: readonly string[], now: readonly string[]): boolean {
  const fewer = Math.min(then.length, now.length);
  return fewer > 0 && then.filter(name => now.includes(name)).length >= enoughInCommon * fewer;
}

/** Names with numbers are made up by the page's build. */
const looksOf = (classes: string): string[] => classes.split(/\s+/).filter(name => /^[^\d]{3,}$/.test(name));
