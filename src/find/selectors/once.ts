/** Reads each thing once. */
export function once<Key, Value>(read: (key: Key) => Value): (key: Key) => Value {
  const known = new Map<Key, Value>();
  return key => {
    const value = known.has(key) ? known.get(key)! : read(key);
    known.set(key, value);
    return value;
  };
}
