/** Scores that are closer than this are the same score. */
const tolerance = 0.0001;

export function isEqual(a: number, b: number, within = tolerance): boolean {
  return Math.abs(a - b) < within;
}

export function compareNumber(a: number, b: number): number {
  return isEqual(a, b) ? 0 : a - b;
}

export function isGreaterThanOrEqual(a: number, b: number): boolean {
  return compareNumber(a, b) >= 0;
}

export function sum(numbers: readonly number[]): number {
  return numbers.reduce((total, number) => total + number, 0);
}

/** How often each of them is there. */
export function countEach<Item>(items: Iterable<Item>): Map<Item, number> {
  const counts = new Map<Item, number>();
  for (const item of items) counts.set(item, (counts.get(item) ?? 0) + 1);
  return counts;
}

/** Of numbers that count as equal at the top, the last one in the list wins. */
export function max(numbers: readonly number[]): number | undefined {
  return numbers.toSorted(compareNumber).at(-1);
}
