/** Copies records and lists at every depth; page nodes inside them stay the same nodes. */
export function copyRecords<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(copyRecords) as Value;
  if (!isRecord(value)) return value;
  return Object.fromEntries(
    Object.entries(value).map(([key, member]) => [key, copyRecords(member)]),
  ) as Value;
}

function isRecord(value: unknown): value is object {
  if (typeof value !== 'object' || value === null) return false;
  const prototype = Object.getPrototypeOf(value);
  return prototype === null || Object.getPrototypeOf(prototype) === null;
}
