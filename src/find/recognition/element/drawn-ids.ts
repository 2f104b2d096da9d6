import { membersOf } from '../../../model/page/dom/index.ts';
import { once } from '../../selectors/once.ts';

/** A word, or what is drawn in place of one. */
const parts = /[a-z\d]{5,14}/gi;
/** Letters go on after a digit: "row12" only counts rows. */
const shuffled = /\d[a-z]/i;
/** Nobody can say it. */
const noWord = /[^aeiouy]{5}|^[^aeiouy]+$/i;
const fewestDrawn = 2;
const longestAgoMs = 50;

const partsOf = (id: string): string[] => id.match(parts) ?? [];
const isDrawn = (part: string): boolean => shuffled.test(part);

interface Drawn {
  isDrawn: (part: string) => boolean;
  at: number;
}

const known = new WeakMap<Node, Drawn>();

/** Whether a part of an id is one of many that the page draws anew: "ekxqzab" holds no digit by chance, beside "e4xq9ab" and "ewm7trp". */
function searchForDrawn(root: Node): (part: string) => boolean {
  const now = performance.now();
  const before = known.get(root);
  if (before && now - before.at < longestAgoMs) return before.isDrawn;
  const ids = Array.from(
    membersOf(root as ParentNode & Node).querySelectorAll('[id]'),
    each => membersOf(each).id,
  );
  const all = [...new Set(ids.flatMap(partsOf))];
  const drawn = once((part: string) => {
    const asLong = all.filter(each => Math.abs(each.length - part.length) <= 1);
    const likes = asLong.filter(isDrawn);
    if (likes.length < fewestDrawn || 2 * likes.length < asLong.length) return false;
    const hasTheirStart = likes.every(each => each[0] === part[0]);
    return isDrawn(part) || hasTheirStart || noWord.test(part);
  });
  known.set(root, { isDrawn: drawn, at: now });
  return drawn;
}

/** Whether all that makes another id of it is such a part. */
export function areDrawnAlike(before: string, now: string, root: Node): boolean {
  const [then, others] = [before, now].map(partsOf) as [string[], string[]];
  const isSameAround = before.replace(parts, '') === now.replace(parts, '');
  if (!isSameAround || then.length !== others.length || before === now) return false;
  const differing = then.flatMap((part, at) => (part === others[at] ? [] : [part, others[at]!]));
  return differing.every(searchForDrawn(root));
}

export const isDrawnId = (id: string, root: Node): boolean =>
  partsOf(id).some(part => searchForDrawn(root)(part));
