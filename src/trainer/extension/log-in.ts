import { type IdentityClient, trainerPorts } from '../host/ports.ts';
import type { Thunk } from '../store/action.ts';
import { trainerConfiguration } from '../store/configuration.ts';
import { handleLoginResult, initiateSocialAuthFlow, requestLogin } from '../store/slices/auth.ts';

const PASSWORD_REALM = 'Username-Password-Authentication';
const SCOPE = 'openid';

function identityClient(redirectUri?: string): IdentityClient {
  const { createIdentityClient } = trainerPorts();
  if (!createIdentityClient) throw new Error('The trainer has no log-in of its own here.');
  const { AUTH0_CLIENT_ID: clientID, AUTH0_DOMAIN: domain } = trainerConfiguration;
  return createIdentityClient({
    clientID,
    domain,
    responseType: 'token id_token',
    ...(redirectUri && { redirectUri }),
  });
}

/** The password goes to the identity provider and nowhere else. For hosts with a log-in form of their own. */
export const loginWithCredentials =
  ({ username, password }: { username: string; password: string }): Thunk =>
  dispatch => {
    dispatch(requestLogin());
    identityClient().login({ realm: PASSWORD_REALM, username, password, scope: SCOPE }, (error, result) =>
      dispatch(handleLoginResult(error, result)),
    );
  };

/** The provider's page brings the result back later. For hosts with such log-ins. */
export const loginWithSocialCredentials =
  ({ socialType }: { socialType: string }): Thunk =>
  dispatch => {
    const { protocol, host } = globalThis.location;
    const client = identityClient(`${protocol}//${host}/login.html`);
    client.popupAuthorize({ connection: socialType, scope: SCOPE }, () => {});
    dispatch(initiateSocialAuthFlow(socialType));
  };
