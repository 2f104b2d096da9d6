import type { Authorization } from '../../api/client/index.ts';

export type TokenAccessor = () => Promise<string | undefined>;

let accessor: TokenAccessor = async () => undefined;

/** The keeper of the log-in tells here how its present token is had. */
export function setAccessTokenAccessor(next: TokenAccessor): void {
  accessor = next;
}

/** The token of the current log-in, renewed first when it has run out. */
export const currentAccessToken: TokenAccessor = () => accessor();

/** The same for requests that ask before each of their parts. */
export const currentAuthorization = async (): Promise<Authorization> => ({
  type: 'bearer',
  bearer: (await accessor()) ?? '',
});
