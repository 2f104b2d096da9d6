/** Plain data in which a record that stood in several places stands once, and is referred to by its number. */
interface Folded {
  value: unknown;
  shared: object[];
}

const REFERENCE = '$shared';

/** What writes itself as text, a date for example, has no members to look into. */
const hasMembers = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !('toJSON' in value);

export function fold(value: unknown): Folded {
  const places = new Map<object, number>();
  const count = (part: unknown): void => {
    if (!hasMembers(part)) return;
    const known = places.get(part) ?? 0;
    places.set(part, known + 1);
    if (!known) for (const member of Object.values(part)) count(member);
  };
  count(value);

  const shared: object[] = [];
  const numbers = new Map<object, number>();
  const write = (part: unknown): unknown => {
    if (!hasMembers(part)) return part;
    // A record that has the reference's own key must not stand where one could.
    if (places.get(part) === 1 && !Object.hasOwn(part, REFERENCE)) return membersWritten(part);
    let number = numbers.get(part);
    if (number === undefined) {
      number = shared.length;
      numbers.set(part, number);
      shared.push({});
      shared[number] = membersWritten(part);
    }
    return { [REFERENCE]: number };
  };
  const membersWritten = (part: object): object =>
    Array.isArray(part)
      ? part.map(write)
      : Object.fromEntries(Object.entries(part).map(([name, member]) => [name, write(member)]));
  return { value: write(value), shared };
}

/** The same data again, in place; what was shared is shared again. */
export function unfold<Value>({ value, shared }: Folded): Value {
  const read = (part: unknown): unknown => {
    if (!hasMembers(part)) return part;
    return Object.hasOwn(part, REFERENCE) ? shared[Reflect.get(part, REFERENCE)] : readMembers(part);
  };
  const readMembers = (part: object): object => {
    for (const [name, member] of Object.entries(part)) {
      if (hasMembers(member)) Reflect.set(part, name, read(member));
    }
    return part;
  };
  for (const part of shared) readMembers(part);
  return read(value) as Value;
}
