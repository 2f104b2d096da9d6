/**
 * Matches plain objects against MongoDB-style filters and applies update operators to them. `fits`
 * goes through a filter key by key, calls itself for the logical keys and hands the value at any
 * other path to `fitsValue`, which looks its conditions up in `operators`. `updated` works on a
 * copy: it reads each old value by path, lets an entry of `changes` make the new one and stores
 * that through `setAt`. Operator names that neither table has raise an error.
 */
type Value = unknown;
export type Document = Record<string, Value>;

const isRecord = (value: Value): value is Document =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * Missing and null count as the same, so a filter for null also finds documents without the field.
 * The comparison is by JSON text, so the order of keys matters: {a: 1, b: 2} is not {b: 2, a: 1}.
 */
const isSame = (one: Value, other: Value) => JSON.stringify(one ?? null) === JSON.stringify(other ?? null);

/** By its dotted path: "address.city", "items.0.price". */
export const valueAt = (document: Value, path: string): Value =>
  path.split('.').reduce((value, name) => (value as Document | undefined)?.[name], document);

/** A value of a list counts as well as the whole list. */
const someOf = (value: Value, fits: (value: Value) => boolean) =>
  fits(value) || (Array.isArray(value) && value.some(fits));

/**
 * Values of another type than the operand never hold, nor does null. With `$gt: 10`, the list [5,
 * 20] fits: 5 gives -1, but 20 gives 1, and one value is enough.
 */
const compare =
  (holds: (difference: number) => boolean) =>
  (value: Value, wanted: Value): boolean =>
    someOf(
      value,
      one =>
        typeof one === typeof wanted && one !== null && holds(one! < wanted! ? -1 : one! > wanted! ? 1 : 0),
    );

// biome-ignore lint/suspicious/noExplicitAny: each operator has an operand of its own
const operators: Record<string, (value: Value, wanted: any, all: Document) => boolean> = {
  $eq: (value, wanted) => someOf(value, one => isSame(one, wanted)),
  $ne: (value, wanted) => !someOf(value, one => isSame(one, wanted)),
  $gt: compare(difference => difference > 0),
  $gte: compare(difference => difference >= 0),
  $lt: compare(difference => difference < 0),
  $lte: compare(difference => difference <= 0),
  $in: (value, wanted: Value[]) => wanted.some(each => someOf(value, one => isSame(one, each))),
  $nin: (value, wanted: Value[]) => !wanted.some(each => someOf(value, one => isSame(one, each))),
  $exists: (value, wanted) => (value !== undefined) === Boolean(wanted),
  $regex: (value, wanted, { $options }) =>
    someOf(value, one => new RegExp(wanted, $options as string).test(String(one))),
  // Read by `$regex` from the same condition. It needs an entry here because `fitsValue` throws
  // for names it cannot find.
  $options: () => true,
  $not: (value, wanted) => !fitsValue(value, wanted),
};

function fitsValue(value: Value, wanted: Value): boolean {
  // An object without any `$` key is a literal to compare as a whole, not a set of conditions.
  if (!isRecord(wanted) || !Object.keys(wanted).some(key => key.startsWith('$')))
    return operators.$eq!(value, wanted, {});
  return Object.entries(wanted).every(([name, operand]) => {
    const holds = operators[name];
    if (!holds) throw new Error(`The sample database does not know "${name}".`);
    return holds(value, operand, wanted);
  });
}

/** Whether a document is one that the filter of a MongoDB operation means. */
export function fits(document: Document, filter: Document): boolean {
  // All keys must hold, so an empty filter fits every document.
  return Object.entries(filter).every(([key, wanted]) => {
    if (key === '$and') return (wanted as Document[]).every(each => fits(document, each));
    if (key === '$or') return (wanted as Document[]).some(each => fits(document, each));
    if (key === '$nor') return !(wanted as Document[]).some(each => fits(document, each));
    return fitsValue(valueAt(document, key), wanted);
  });
}

function setAt(document: Document, path: string, value: Value): void {
  const names = path.split('.');
  const last = names.pop()!;
  let place = document;
  for (const name of names) {
    if (!Object.hasOwn(place, name) || typeof place[name] !== 'object') place[name] = {};
    place = place[name] as Document;
  }
  // `$unset` answers undefined, which removes the field instead of storing something.
  if (value === undefined) delete place[last];
  else place[last] = value;
}

// biome-ignore lint/suspicious/noExplicitAny: each change knows what it is made on
const changes: Record<string, (before: any, operand: any) => Value> = {
  $set: (_, operand) => operand,
  $unset: () => undefined,
  // The default stands in for a missing field only: `$inc` by 5 then gives 5.
  $inc: (before = 0, operand) => before + operand,
  $mul: (before = 0, operand) => before * operand,
  $push: (before = [], operand) => [...before, operand],
  $pull: (before = [], operand) => before.filter((one: Value) => !fitsValue(one, operand)),
};

/** The document after the changes of an update. */
export function updated(document: Document, update: Document): Document {
  // The caller's document stays as it was. Later changes see earlier ones: `$set` n to 2, then
  // `$inc` n by 3, gives 5.
  const next = structuredClone(document);
  for (const [name, fields] of Object.entries(update)) {
    const change = changes[name];
    if (!change) throw new Error(`The sample database does not know "${name}".`);
    for (const [path, operand] of Object.entries(fields as Document)) {
      setAt(next, path, change(valueAt(next, path), operand));
    }
  }
  return next;
}
