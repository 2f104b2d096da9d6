import { getVornApiClient } from '../http/service-client.ts';
import { setCurrentUser } from '../reporting/analytics.ts';
import { configureRollbarForCurrentUser } from '../reporting/error-reports.ts';
import type { AuthSession } from '../settings/secret-settings.ts';
import { surroundings } from '../surroundings.ts';
import { shell } from './state.ts';
import { autoUpdater } from './updater.ts';

/** Whoever needs the token has it before this settles; after a new log-in they know the person, too. */
export async function handleAccessTokenChanged(
  { accessToken }: AuthSession,
  isNewLogin: boolean,
): Promise<void> {
  if (!accessToken) throw new Error('Invalid token supplied when authenticating login state');
  const { store, actions } = surroundings();
  store.dispatch(actions.handleLoginResult(undefined, { idToken: accessToken }, isNewLogin));
  shell.vornToken = accessToken;
  if (!isNewLogin) return;
  const { id, name, email } = await getVornApiClient(accessToken).getSelf();
  const person = { id: id ?? undefined, name: name ?? undefined, email: email ?? undefined };
  configureRollbarForCurrentUser(person);
  setCurrentUser(person);
  autoUpdater.configureCurrentUser(person);
}
