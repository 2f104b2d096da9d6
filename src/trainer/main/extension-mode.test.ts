/*
 * Checks two flows against faked surroundings: a login with credentials, from the request to the
 * identity client through to the state of the store, and the handling of browser tabs after an
 * installation. Both replace the outside with mocks and then drive the callbacks themselves.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { configureTrainer } from '../store/configuration.ts';
import { createTrainerStore } from '../store/create-store.ts';
import { checkAndRunOnboardFlow, loginWithCredentials } from './extension-mode.ts';
import { fakeTrainerPorts } from './fake-ports.ts';
import { setTrainerPorts } from './ports.ts';

afterEach(() => {
  // Spies and ports are shared by the whole module, so they would leak into the next test if they
  // stayed.
  vi.restoreAllMocks();
  setTrainerPorts(undefined);
});

test('a password goes to the identity provider alone', () => {
  const login = vi.fn();
  const createIdentityClient = vi.fn(() => ({ login, popupAuthorize: vi.fn() }));
  setTrainerPorts(fakeTrainerPorts({ createIdentityClient }));
  const store = createTrainerStore();
  store.dispatch(loginWithCredentials({ username: 'ann', password: 'secret' }));
  expect(store.getState().auth.isLoggingIn).toBe(true);
  // The mock never answers by itself. The test takes the callback from the recorded call and plays
  // the provider's part with it.
  const [request, done] = login.mock.calls[0]!;
  expect(request).toEqual({
    realm: 'Username-Password-Authentication',
    username: 'ann',
    password: 'secret',
    scope: 'openid',
  });
  done({ code: 'invalid' });
  expect(store.getState().auth).toEqual({ authResult: {}, hasErrored: true, isLoggingIn: false });
  // The same callback is used again, now for a success, so the state moves on from the failed
  // attempt.
  done(null, { idToken: 'token' });
  expect(store.getState().auth.authResult).toEqual({ idToken: 'token' });
  // Searching the serialized state finds the password wherever it might have ended up, not just
  // under auth.
  expect(JSON.stringify(store.getState())).not.toContain('secret');
});

test('after an installation the last page of the web application comes forward, the shop goes', () => {
  configureTrainer({ BASE_URL: 'https://app.test', CHROME_STORE_URL: 'https://shop.test/vorn' });
  const { tabs } = CoreTrainerApis;
  const shop = { url: 'https://shop.test/vorn/1' };
  // The query mock reads this variable at each call, so reassigning it below changes which tabs
  // are open.
  let open: object[] = [
    { id: 1, url: 'https://app.test/a' },
    { id: 2, url: 'https://app.test/b' },
    { id: 3, ...shop, highlighted: true },
    { id: 4, ...shop, highlighted: false },
  ];
  vi.spyOn(tabs, 'query').mockImplementation((_, answer) => answer(open));
  const [update, create, remove] = (['update', 'create', 'remove'] as const).map(operation =>
    vi.spyOn(tabs, operation).mockImplementation(() => {}),
  );
  checkAndRunOnboardFlow({ reason: 'update' });
  // An update is no installation, so the tabs are not even looked at.
  expect(tabs.query).not.toHaveBeenCalled();
  checkAndRunOnboardFlow({ reason: 'install' });
  // Tabs 1 and 2 both belong to the application, and the later one, 2, is activated at the address
  // it already has.
  expect(update!.mock.calls).toEqual([[2, { url: 'https://app.test/b', active: true }]]);
  // Of the two shop tabs only the highlighted one, 3, is closed; 4 stays.
  expect(remove!.mock.calls).toEqual([[3]]);
  open = [];
  checkAndRunOnboardFlow({ reason: 'install' });
  // With no tab open there is none to bring forward, so a new one opens at the base address.
  expect(create!.mock.calls).toEqual([[{ url: 'https://app.test' }]]);
});
