import type { Authorization } from '../../api/client/index.ts';

/** Who tells a token that the service has refused gets another one, if there is one. */
export type TokenAccessor = (refused?: string) => Promise<string | undefined>;

let accessor: TokenAccessor = async () => undefined;

/** The keeper of the log-in tells here how its present token is had. */
export function setAccessTokenAccessor(next: TokenAccessor): void {
  accessor = next;
}

/** The token of the current log-in, renewed first when it has run out. */
export const currentAccessToken: TokenAccessor = refused => accessor(refused);

/** The same for requests that ask before each of their parts. */
export const currentAuthorization = async (): Promise<Authorization> => ({
  type: 'bearer',
  bearer: (await accessor()) ?? '',
});
