/** Where requests go that are given no address. The name is a reserved one, so that they never reach a stranger. */
export const BASE_PATH = 'https://api.vorn.example';

export interface Configuration {
  username?: string | undefined;
  password?: string | undefined;
  /** The "Authorization" header's value, or a function that is given the header's name and returns it. */
  apiKey?: string | ((header: string) => string) | undefined;
  basePath?: string | undefined;
}

export type Headers = Readonly<Record<string, string>>;

/** Request settings that win over what an operation computes; anything else in them reaches the fetch function. */
export interface RequestOptions extends Omit<RequestInit, 'headers'> {
  headers?: Headers;
  query?: Readonly<Record<string, unknown>>;
}

export interface RequestSettings extends Omit<RequestInit, 'headers'> {
  headers: Headers;
}

export interface FetchParams {
  /** Path and query, without the base address. */
  url: string;
  options: RequestSettings;
}

export type Fetch = (url: string, init?: RequestSettings) => Promise<Response>;

export class RequiredError extends Error {
  override readonly name = 'RequiredError';

  constructor(
    readonly field: string,
    operation: string,
  ) {
    super(`Required parameter ${field} was null or undefined when calling ${operation}.`);
  }
}

/** Of headers with the same name the last one counts, whatever the case of its letters. */
export function mergeHeaders(...records: (Headers | undefined)[]): Record<string, string> {
  const merged = new Map<string, readonly [string, string]>();
  for (const [name, value] of records.flatMap(record => Object.entries(record ?? {}))) {
    merged.set(name.toLowerCase(), [name, value]);
  }
  return Object.fromEntries(merged.values());
}
