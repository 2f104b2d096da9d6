type Value = string | number | boolean;
type Query = Value | readonly Value[];

export interface Argument<T = unknown, Required extends boolean = boolean> {
  /** Only for the type system. */
  readonly type?: T;
  readonly in: 'path' | 'query' | 'body' | 'If-Match';
  readonly key: string;
  readonly name: string;
  readonly required: Required;
}

const camelCase = (key: string) => key.replace(/_(\w)/g, (_, letter: string) => letter.toUpperCase());

// What follows the path's own arguments, in the order in which a caller gives them; a plain text is an optional query key.

/* @__NO_SIDE_EFFECTS__ */
export const need = (key: string): Argument<Query, true> => ({
  in: 'query',
  key,
  name: camelCase(key),
  required: true,
});

/* @__NO_SIDE_EFFECTS__ */
export const body = <T = object>(name: string): Argument<T, true> => ({
  in: 'body',
  key: name,
  name,
  required: true,
});

/* @__NO_SIDE_EFFECTS__ */
export const maybeBody = <T = object>(name: string): Argument<T, false> => ({
  in: 'body',
  key: name,
  name,
  required: false,
});

/** The version of the record that the caller has last seen. */
export const ifMatch: Argument<Value, false> = {
  in: 'If-Match',
  key: 'If-Match',
  name: 'If-Match',
  required: false,
};
export const needMatch: Argument<Value, true> = { ...ifMatch, name: 'ifMatch', required: true };

export const page = ['limit', 'cursor'] as const;

type PathArguments<P extends string> = P extends `${string}{${string}}${infer Rest}`
  ? [Value, ...PathArguments<Rest>]
  : [];
type OwnArguments<A> = A extends readonly [infer First, ...infer Rest]
  ? First extends Argument<infer T, true>
    ? [T, ...OwnArguments<Rest>]
    : [((First extends Argument<infer T> ? T : Query) | null)?, ...OwnArguments<Rest>]
  : [];

/** One operation of a resource; `A` are its arguments and `R` is what it answers. */
// biome-ignore lint/suspicious/noExplicitAny: without arguments of its own it stands for every operation
export class Operation<A extends unknown[] = any[], R = unknown> {
  declare readonly signature: (...args: A) => R;

  constructor(
    readonly method: string,
    readonly path: string,
    readonly args: readonly Argument[],
    /** Answers the response itself, its body unread, instead of the parsed body. */
    readonly isRaw = false,
    /** The order of the query keys, where it isn't that of the arguments. */
    readonly queryOrder: readonly string[] = [],
  ) {}

  answers<T>() {
    return this as unknown as Operation<A, T>;
  }

  response() {
    return new Operation<A, Response>(this.method, this.path, this.args, true, this.queryOrder);
  }

  ordered(...keys: string[]) {
    return new Operation<A, R>(this.method, this.path, this.args, this.isRaw, keys);
  }
}

/* @__NO_SIDE_EFFECTS__ */
function operation<const P extends string, const A extends readonly (string | Argument)[]>(
  method: string,
  path: P,
  args: A,
) {
  const inPath = [...path.matchAll(/\{(\w+)\}/g)].map(
    ([, key]): Argument => ({ in: 'path', key: key!, name: camelCase(key!), required: true }),
  );
  const own = args.map(
    (arg): Argument =>
      typeof arg === 'string' ? { in: 'query', key: arg, name: arg, required: false } : arg,
  );
  return new Operation<[...PathArguments<P>, ...OwnArguments<A>], unknown>(method, path, [...inPath, ...own]);
}

type Arguments = readonly (string | Argument)[];

/* @__NO_SIDE_EFFECTS__ */
export function get<const P extends string, const A extends Arguments>(path: P, ...args: A) {
  return operation('GET', path, args);
}

/* @__NO_SIDE_EFFECTS__ */
export function post<const P extends string, const A extends Arguments>(path: P, ...args: A) {
  return operation('POST', path, args);
}

/* @__NO_SIDE_EFFECTS__ */
export function put<const P extends string, const A extends Arguments>(path: P, ...args: A) {
  return operation('PUT', path, args);
}

/* @__NO_SIDE_EFFECTS__ */
export function patch<const P extends string, const A extends Arguments>(path: P, ...args: A) {
  return operation('PATCH', path, args);
}

/* @__NO_SIDE_EFFECTS__ */
export function del<const P extends string, const A extends Arguments>(path: P, ...args: A) {
  return operation('DELETE', path, args);
}
