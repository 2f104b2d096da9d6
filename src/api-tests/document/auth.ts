import type { ApiAuthentication } from '../../api/models/index.ts';
import type { PostmanAuth, VornAuth } from './types.ts';
import { unbuilt } from './unbuilt.ts';

/** From the form to the collection format; nothing for the type to skip. */
export function vornAuthToPostman(
  _form: VornAuth | undefined,
  _typeToSkip?: string,
): PostmanAuth | undefined {
  return unbuilt('vornAuthToPostman');
}

/** From the collection format to the form. A kind of log-in that the editor does not have gives the default type. */
export function postmanAuthToVornAuth(_auth: PostmanAuth | null | undefined, _defaultType: string): VornAuth {
  return unbuilt('postmanAuthToVornAuth');
}

/** From the collection format to the service's record; nothing for "noauth". */
export function postmanAuthToApiTestAuth(
  _auth: PostmanAuth | null | undefined,
): ApiAuthentication | undefined {
  return unbuilt('postmanAuthToApiTestAuth');
}

export function apiTestAuthToPostmanAuth(_auth: ApiAuthentication): PostmanAuth {
  return unbuilt('apiTestAuthToPostmanAuth');
}
