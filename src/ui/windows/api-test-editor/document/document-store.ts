export type Path = readonly (string | number)[];

type Listener = () => void;
interface Listeners {
  here: Set<Listener>;
  below: Map<string, Listeners>;
}
const nobody = (): Listeners => ({ here: new Set(), below: new Map() });

/**
 * A record that people edit field by field. Who listens to a path hears only of changes there: one letter in a test
 * of 500 requests draws one field. Paths are lists, since names may hold dots.
 */
export class DocumentStore<Document extends object> {
  private readonly listeners = nobody();

  constructor(private current: Document) {}

  get document(): Document {
    return this.current;
  }

  read(path: Path): unknown {
    return valueAt(this.current, path);
  }

  /** Records and lists that are missing on the way are made. */
  write(path: Path, value: unknown): void {
    this.become(withValueAt(this.current, path, value) as Document);
  }

  /** What has the same content as before stays the same record, so nobody hears of it. */
  replace(next: Document): void {
    this.become(keepingEqual(this.current, next) as Document);
  }

  /** Returns what ends it. */
  listen(path: Path, listener: Listener): () => void {
    let place = this.listeners;
    for (const key of path) {
      const next = place.below.get(String(key)) ?? nobody();
      place.below.set(String(key), next);
      place = next;
    }
    place.here.add(listener);
    return () => place.here.delete(listener);
  }

  private become(next: Document): void {
    const before = this.current;
    this.current = next;
    for (const listener of changed(this.listeners, before, next)) listener();
  }
}

/** Of a record or a list; nothing of everything else. */
const partOf = (whole: unknown, key: string | number): unknown =>
  (whole as Record<string | number, unknown> | null | undefined)?.[key];

function valueAt(record: unknown, path: Path): unknown {
  let value = record;
  for (const key of path) value = partOf(value, key);
  return value;
}

function withValueAt(record: unknown, [key, ...rest]: Path, value: unknown): unknown {
  if (key === undefined) return value;
  const before = partOf(record, key);
  const next = withValueAt(before, rest, value);
  if (next === before && record && key in (record as object)) return record;
  const isList = Array.isArray(record) || (!record && typeof key === 'number');
  const copy = (isList ? [...((record as unknown[]) ?? [])] : { ...(record as object) }) as Record<
    string | number,
    unknown
  >;
  // A field without a value is not there, as in the JSON that is saved.
  if (next === undefined && !isList) delete copy[key];
  else copy[key] = next;
  return copy;
}

function* changed(listeners: Listeners, before: unknown, next: unknown): Generator<Listener> {
  if (before === next) return;
  yield* [...listeners.here];
  for (const [key, below] of listeners.below) yield* changed(below, partOf(before, key), partOf(next, key));
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;

/** `next`, with each part of `before` in the place of one that is equal to it. */
function keepingEqual(before: unknown, next: unknown): unknown {
  if (Array.isArray(before) && Array.isArray(next)) {
    const kept = next.map((value, index) => keepingEqual(before[index], value));
    return kept.length === before.length && kept.every((value, index) => value === before[index])
      ? before
      : kept;
  }
  if (!isRecord(before) || !isRecord(next)) return next;
  const names = Object.keys(next);
  const kept = Object.fromEntries(names.map(name => [name, keepingEqual(before[name], next[name])]));
  const earlier = Object.keys(before);
  const isSame =
    names.length === earlier.length &&
    names.every((name, index) => name === earlier[index] && kept[name] === before[name]);
  return isSame ? before : kept;
}
