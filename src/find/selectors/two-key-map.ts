/** Values under pairs of keys, in the order in which their first keys, then their second keys were added. */
export class TwoKeyMap<First, Second, Value> {
  readonly doubleMap = new Map<First, Map<Second, Value>>();

  constructor(other?: TwoKeyMap<First, Second, Value>) {
    for (const [first, inner] of other?.doubleMap ?? []) this.doubleMap.set(first, new Map(inner));
  }

  set(first: First, second: Second, value: Value): void {
    const inner = this.doubleMap.get(first);
    if (inner) inner.set(second, value);
    else this.doubleMap.set(first, new Map([[second, value]]));
  }

  get(first: First, second: Second): Value | undefined {
    return this.doubleMap.get(first)?.get(second);
  }

  has(first: First, second: Second): boolean {
    return this.doubleMap.get(first)?.has(second) ?? false;
  }

  /** The first key keeps its place in the order even when nothing is left under it. */
  delete(first: First, second: Second): boolean {
    return this.doubleMap.get(first)?.delete(second) ?? false;
  }

  clear(): void {
    this.doubleMap.clear();
  }

  *entries(): IterableIterator<[First, Second, Value]> {
    for (const [first, inner] of this.doubleMap) {
      for (const [second, value] of inner) yield [first, second, value];
    }
  }

  *keys(): IterableIterator<[First, Second]> {
    for (const [first, second] of this.entries()) yield [first, second];
  }

  *values(): IterableIterator<Value> {
    for (const [, , value] of this.entries()) yield value;
  }

  [Symbol.iterator](): IterableIterator<[First, Second, Value]> {
    return this.entries();
  }
}
