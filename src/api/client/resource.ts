/*
 * Makes a table of operations callable in four styles that share one path: buildRequest makes the
 * request, a sender passes it to the fetch function, and the answer is returned raw, parsed or
 * thrown. The factory and the class are thin covers over the senders and differ in where
 * configuration, fetch function and base address come from. No state is held beyond what the
 * caller hands in.
 */
import {
  BASE_PATH,
  type Configuration,
  type Fetch,
  type FetchParams,
  type RequestOptions,
} from './configuration.ts';
import type { Operation } from './operation.ts';
import { platformFetch } from './platform-fetch.ts';
import { asFailure } from './refusal.ts';
import { buildRequest } from './request.ts';

type Operations = Readonly<Record<string, Operation>>;

/**
 * The options come right after the operation's last argument, the position where buildRequest
 * looks for them; an optional argument left out before them needs undefined in its place.
 */
type Arguments<Op> = Op extends Operation<infer A> ? [...A, options?: RequestOptions] : never;
type Answer<Op> = Op extends Operation<infer _A, infer R> ? R : never;

type Builders<O> = { readonly [K in keyof O]: (...args: Arguments<O[K]>) => FetchParams };
/**
 * Two steps: the first call takes the arguments and builds the request, the second says how and
 * where it is sent.
 */
type Senders<O> = {
  readonly [K in keyof O]: (
    ...args: Arguments<O[K]>
  ) => (fetch?: Fetch, basePath?: string) => Promise<Answer<O[K]>>;
};
type Calls<O> = { readonly [K in keyof O]: (...args: Arguments<O[K]>) => Promise<Answer<O[K]>> };

/** A network's own log-in page or a gateway says "200 OK" as well, but speaks no JSON: the service has not answered. */
const recordIn = (response: Response): Promise<unknown> =>
  response.json().catch(cause => {
    // Only a parsing error means a foreign answer; others, such as an abort while the body is
    // being read, pass unchanged. Status code 0 makes statusOf treat it like no answer at all.
    if (!(cause instanceof SyntaxError)) throw cause;
    const failure = new Error('Something else has answered in the place of the service', { cause });
    throw Object.assign(failure, { statusCode: 0 });
  });

export class BaseAPI {
  constructor(
    readonly configuration?: Configuration,
    readonly basePath?: string,
    readonly fetch?: Fetch,
  ) {}
}

/**
 * The exported names come from the given one: "AccountApi" yields AccountApiFetchParamCreator,
 * AccountApiFp, AccountApiFactory and AccountApi.
 */
type Layers<Name extends string, O> = {
  readonly [K in `${Name}FetchParamCreator`]: (configuration?: Configuration) => Builders<O>;
} & {
  readonly [K in `${Name}Fp`]: (configuration?: Configuration) => Senders<O>;
} & {
  readonly [K in `${Name}Factory`]: (
    configuration?: Configuration,
    fetch?: Fetch,
    basePath?: string,
  ) => Calls<O>;
} & {
  readonly [K in Name]: new (
    ...args: ConstructorParameters<typeof BaseAPI>
  ) => BaseAPI & Calls<O>;
};

/**
 * The four ways to call a resource: build a request, build and send it, call functions that are bound to a
 * configuration, and an object with methods. A missing argument is an error of the call itself in all of them.
 */
/* @__NO_SIDE_EFFECTS__ */
export function resource<const Name extends string, O extends Operations>(
  name: Name,
  operations: O,
): Layers<Name, O> {
  const forEach = <F>(make: (key: string, operation: Operation) => F): Record<string, F> =>
    Object.fromEntries(Object.entries(operations).map(([key, operation]) => [key, make(key, operation)]));

  const senders = (configuration?: Configuration) =>
    forEach((key, operation) => (...args: unknown[]) => {
      // Stays outside the async function, so that a missing argument throws at once instead of
      // rejecting later.
      const { url, options } = buildRequest(key, operation, configuration, args);
      // Defaults step in for undefined, so the factory and the class can pass on settings that
      // were never given.
      return async (fetch: Fetch = platformFetch, basePath = BASE_PATH) => {
        const response = await fetch(basePath + url, options);
        // What is thrown is the response with a message added, not an Error; an instanceof Error
        // check misses it.
        if (response.status < 200 || response.status > 299) throw await asFailure(response);
        return operation.isRaw ? response : recordIn(response);
      };
    });

  // Each resource needs a subclass of its own, since the methods are put on its prototype; on
  // BaseAPI they would mix with those of other resources. The computed key gives the class its
  // name at run time.
  const Api = { [name as string]: class extends BaseAPI {} }[name as string]!;
  const methods = forEach(
    key =>
      function (this: BaseAPI, ...args: unknown[]) {
        // "this" is the instance, so these methods can't be taken off their object, unlike the
        // factory's.
        return senders(this.configuration)[key]!(...args)(this.fetch, this.basePath);
      },
  );
  Object.assign(Api.prototype, methods);

  return {
    [`${name}FetchParamCreator`]: (configuration?: Configuration) =>
      forEach(
        (key, operation) =>
          (...args: unknown[]) =>
            buildRequest(key, operation, configuration, args),
      ),
    [`${name}Fp`]: senders,
    [`${name}Factory`]: (configuration?: Configuration, fetch?: Fetch, basePath?: string) => {
      // Bound once to the configuration object, which is still read at each call: later changes to
      // its fields take effect.
      const send = senders(configuration);
      return forEach(
        key =>
          (...args: unknown[]) =>
            send[key]!(...args)(fetch, basePath),
      );
    },
    [name]: Api,
  } as never;
}
