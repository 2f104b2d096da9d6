/**
 * A deep copy that keeps classes, so that steps stay steps, and keeps one record that stands in two places one
 * record. What is no data (a function, a page's node) is shared.
 */
export function deepCopy<T>(value: T): T {
  return copyInto(value, new Map());
}

function copyInto<T>(value: T, copies: Map<unknown, unknown>): T {
  if (value === null || typeof value !== 'object') return value;
  const known = copies.get(value);
  if (known) return known as T;
  if (value instanceof Map) {
    const copy = new Map();
    copies.set(value, copy);
    for (const [key, entry] of value) copy.set(copyInto(key, copies), copyInto(entry, copies));
    return copy as T;
  }
  const copy = Array.isArray(value) ? [] : Object.create(Object.getPrototypeOf(value));
  copies.set(value, copy);
  for (const key of Object.keys(value)) {
    // A plain assignment of "__proto__" would replace the copy's class.
    const entry = copyInto(value[key as keyof typeof value], copies);
    if (key === '__proto__') {
      Object.defineProperty(copy, key, {
        value: entry,
        enumerable: true,
        writable: true,
        configurable: true,
      });
    } else copy[key] = entry;
  }
  return copy;
}
