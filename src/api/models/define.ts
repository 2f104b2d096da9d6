/** A JSON value carried as received. */
export type Json = unknown;
type JsonObject = Readonly<Record<string, Json>>;

/** The values of an enumeration by the names of its members. */
type Table = Readonly<Record<string, string | number>>;

export interface Field<T = Json, Required extends boolean = boolean, Members = unknown> {
  /** Only for the type system. */
  readonly type?: T;
  readonly required: Required;
  readonly written: boolean;
  readonly members: Members;
  // Methods: each kind of field takes the values that are its own.
  read(json: Json, where: string): Json;
  write(value: Json): Json;
}
type Fields = Readonly<Record<string, Field>>;

interface Mapping<T = Json> {
  /** `asBase`: a base that chooses its subtype by a field reads itself instead. */
  readonly read: (json: Json, asBase: boolean) => T;
  write(value: Json): Json;
  readonly isInstance?: (value: object) => boolean;
}
const mapping = Symbol('mapping');

/** A record, an enumeration or a free-form object of the service's API; `T` is its value in memory. */
export interface Definition<T = Json> {
  readonly [mapping]: Mapping<T>;
}
export type ValueOf<D> = D extends Definition<infer T> ? T : never;

const same = (value: Json): Json => value;
const isGiven = <T>(value: T): value is NonNullable<T> => value !== undefined && value !== null;

export const exists = (json: Json, key: string): boolean => isGiven((json as JsonObject)[key]);

export function mapValues<T, R>(
  map: Readonly<Record<string, T>>,
  change: (value: T) => R,
): Record<string, R> {
  return Object.fromEntries(Object.entries(map).map(([key, value]) => [key, change(value)]));
}

// Kinds of field

/* @__NO_SIDE_EFFECTS__ */
function field<T, Members = undefined>(
  read: Field['read'] = same,
  write: Field['write'] = same,
  members?: Members,
): Field<T, false, Members> {
  return { required: false, written: true, members: members as Members, read, write };
}

/* @__NO_SIDE_EFFECTS__ */
export const as = <T>() => field<T>();
export const value = as<Json>();
export const text = as<string>();
export const number = as<number>();
export const flag = as<boolean>();
export const texts = as<string[]>();
export const record = as<Record<string, Json>>();
/** Milliseconds since the epoch. */
export const moment = as<number>();
/** ISO 8601 text in JSON, a date in memory. */
export const dateTime = field<Date>(
  (json: string | null) => (isGiven(json) ? new Date(json) : json),
  (date: Date | null) => (isGiven(date) ? date.toISOString() : date),
);

/* @__NO_SIDE_EFFECTS__ */
export function one<T>(model: Definition<T>) {
  return field<T>(json => model[mapping].read(json, false), model[mapping].write);
}

/* @__NO_SIDE_EFFECTS__ */
export function listOf<T>(model: Definition<T>) {
  const { read, write } = model[mapping];
  return field<T[]>(
    (json, where) => {
      if (!Array.isArray(json)) throw new TypeError(`${where} is not a list`);
      return json.map(element => read(element, false));
    },
    (values: Json[] | null) => (values === null ? null : values.map(write)),
  );
}

/* @__NO_SIDE_EFFECTS__ */
export function mapOf<T>(model: Definition<T>) {
  const { read, write } = model[mapping];
  return field<Record<string, T>>(
    (json, where) => {
      if (typeof json !== 'object' || json === null) throw new TypeError(`${where} is not a map`);
      return mapValues(json as JsonObject, element => read(element, false));
    },
    (values: Record<string, Json> | null) => (values === null ? null : mapValues(values, write)),
  );
}

/* @__NO_SIDE_EFFECTS__ */
export function required<T, Members>(of: Field<T, boolean, Members>): Field<T, true, Members> {
  return { ...of, required: true };
}

/* @__NO_SIDE_EFFECTS__ */
export function readOnly<F extends Field>(of: F): F {
  return { ...of, written: false };
}

// Enumerations: a member bears its value's name in upper camel case; a table names those that depart from it.

type Part<S extends string> = S extends Uppercase<S> ? Capitalize<Lowercase<S>> : Capitalize<S>;
type Pascal<S extends string> = S extends `${infer A}_${infer B}` | `${infer A}-${infer B}`
  ? `${Pascal<A>}${Pascal<B>}`
  : Part<S>;
type Members<V extends string> = { readonly [K in V as Pascal<K>]: K };

const pascal = (name: string) =>
  name
    .split(/[_-]/)
    .map(part => part.slice(0, 1).toUpperCase() + lowerIfCapitals(part).slice(1))
    .join('');
const lowerIfCapitals = (part: string) => (part === part.toUpperCase() ? part.toLowerCase() : part);

/* @__NO_SIDE_EFFECTS__ */
export function membersOf<const V extends string>(...values: V[]): Members<V> {
  return Object.fromEntries(values.map(value => [pascal(value), value])) as Members<V>;
}

/* @__NO_SIDE_EFFECTS__ */
export function oneOf<const V extends string>(...values: V[]) {
  return field<V, Members<V>>(same, same, membersOf(...values));
}

/* @__NO_SIDE_EFFECTS__ */
export function eachOneOf<const V extends string>(...values: V[]) {
  return field<V[], Members<V>>(same, same, membersOf(...values));
}

/* @__NO_SIDE_EFFECTS__ */
export function oneIn<const T extends Table>(members: T) {
  return field<T[keyof T], T>(same, same, members);
}

/* @__NO_SIDE_EFFECTS__ */
export function enumeration<const V extends string>(...values: V[]): Members<V> & Definition<V> {
  return { ...membersOf(...values), [mapping]: { read: same, write: same } } as never;
}

// Records

type TypeOf<F> = F extends Field<infer T> ? T : never;
type Needed<F> = { [K in keyof F]: F[K] extends { required: true } ? K : never }[keyof F];
type Flat<T> = { [K in keyof T]: T[K] } & {};
type RecordOf<F> = Flat<
  { [K in Needed<F>]: TypeOf<F[K]> } & { [K in Exclude<keyof F, Needed<F>>]?: TypeOf<F[K]> | null }
>;
type Named<F> = F extends { members: infer M extends Table } ? M : never;
type Enumerations<F> = {
  readonly [K in keyof F & string as [Named<F[K]>] extends [never] ? never : `${Pascal<K>}Enum`]: Named<F[K]>;
};
/** What a model's name stands for: the enumerations of its fields, and the way to read and write it. */
type Model<F, T = RecordOf<F>> = Enumerations<F> & Definition<T>;

function modelOf(fields: Fields, map: Mapping): never {
  const enumerations = Object.entries(fields)
    .filter(([, { members }]) => members)
    .map(([key, { members }]) => [`${pascal(key)}Enum`, members]);
  return { ...Object.fromEntries(enumerations), [mapping]: map } as never;
}

export type Subtypes = Readonly<Record<string, Definition>>;

interface Choice<F> {
  by: keyof F & string;
  /** Annotate the result as `Subtypes`: subtypes are defined after their base and have its type in theirs. */
  subtypes: () => Subtypes;
}

function mapFields(fields: Fields, base?: Mapping, choice?: Choice<Fields>): Mapping {
  const own = Object.entries(fields);
  const needed = own.filter(([, { required }]) => required).map(([key]) => key);
  let subtypes: Map<unknown, Definition> | undefined;
  const chosen = (json: Json) => {
    subtypes ??= new Map(Object.entries(choice!.subtypes()));
    return subtypes.get((json as JsonObject)[choice!.by])?.[mapping];
  };
  return {
    read(json: Json, asBase: boolean) {
      if (!isGiven(json)) return json;
      const subtype = choice && !asBase ? chosen(json) : undefined;
      if (subtype) return subtype.read(json, true);
      const result: Record<string, Json> = { ...(base?.read(json, asBase) as JsonObject) };
      for (const [key, { required, read }] of own) {
        if (!required && !exists(json, key)) continue;
        const value = read((json as JsonObject)[key], key);
        if (value !== undefined) result[key] = value;
      }
      return result;
    },
    write(value: JsonObject | null) {
      if (!isGiven(value)) return value;
      const json: Record<string, Json> = { ...(base?.write(value) as JsonObject) };
      for (const [key, { written, write }] of own) {
        if (written && value[key] !== undefined) json[key] = write(value[key]);
      }
      return json;
    },
    isInstance: value => needed.every(key => key in value),
  };
}

/* @__NO_SIDE_EFFECTS__ */
export function model<F extends Fields>(fields: F, choice?: Choice<F>): Model<F> {
  return modelOf(fields, mapFields(fields, undefined, choice as Choice<Fields> | undefined));
}

/** An answer of the service, which is only read: written, it is an empty object. */
/* @__NO_SIDE_EFFECTS__ */
export function answer<F extends Fields>(fields: F): Model<F> {
  return model(mapValues(fields, readOnly) as F);
}

/* @__NO_SIDE_EFFECTS__ */
export function subtype<B, F extends Fields>(
  base: Definition<B>,
  fields: F,
): Model<F, Flat<B & RecordOf<F>>> {
  return modelOf(fields, mapFields(fields, base[mapping]));
}

/** Read and written unchanged, with all its keys; `fields` names those that we know. */
/* @__NO_SIDE_EFFECTS__ */
export function freeForm<F extends Fields>(fields: F): Model<F> {
  return modelOf(fields, { read: same, write: same, isInstance: () => true });
}

// The mapping functions by their names, for services that read and write these records. The client sends and answers
// them as they are.

type Definitions = Readonly<Record<string, Definition>>;
type Name<D> = keyof D & string;
type NamedMappers<D extends Definitions> = {
  readonly [K in Name<D> as `${K}FromJSON`]: (json: Json) => ValueOf<D[K]>;
} & {
  readonly [K in Name<D> as `${K}FromJSONTyped`]: (json: Json, ignoreDiscriminator: boolean) => ValueOf<D[K]>;
} & {
  readonly [K in Name<D> as `${K}ToJSON`]: (value: ValueOf<D[K]> | null | undefined) => Json;
} & {
  readonly [K in Name<D> as ValueOf<D[K]> extends string ? never : `instanceOf${K}`]: (
    value: object,
  ) => boolean;
};

/* @__NO_SIDE_EFFECTS__ */
export function mappers<D extends Definitions>(definitions: D): NamedMappers<D> {
  const named = Object.entries(definitions).flatMap(([name, { [mapping]: map }]) => [
    [`${name}FromJSON`, (json: Json) => map.read(json, false)],
    [`${name}FromJSONTyped`, map.read],
    [`${name}ToJSON`, map.write],
    [`instanceOf${name}`, map.isInstance],
  ]);
  return Object.fromEntries(named) as never;
}
