/*
 * Runs a main store and window mirrors against each other over fake ports, to check that they stay
 * equal. A window's action goes to the main store, which sends it to the windows and applies it
 * itself; background requests travel apart and bring back a result. The token of the web-auth
 * slice serves as the visible value in most tests. Each test gets new ports and a new main store.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setErrorReporter, uuidV4 } from '../../model/page/index.ts';
import { FakeDesktop } from '../../platform/testing/fake-desktop.ts';
import { setTrainerPorts } from '../host/ports.ts';
import { backgroundAction, type StoreAction, trackSegmentEvent } from '../store/action.ts';
import { answer, request } from '../store/background-requests.ts';
import { createMirror } from '../store/mirror.ts';
import { getRootPath, getTestDetailsPath, trainerNavigation } from '../store/navigation.ts';
import { toggleRecording } from '../store/requests/session.ts';
import { RendererSupportedPlatforms, setSystemOS } from '../store/slices/main.ts';
import { setWebAuthToken, webAuth } from '../store/slices/web-auth.ts';
import { allSlices } from '../store/slices.ts';
import type { TrainerStore } from '../store/store.ts';
import { fakeTrainerPorts } from '../testing/fake-ports.ts';
import { createMainStore } from './create-main-store.ts';
import { desktopStorePort } from './desktop-store-port.ts';
import { replayActionMain } from './sync.ts';

const track = vi.fn();
const sendToTrainer = vi.fn();
const reported = vi.fn();
let ports: ReturnType<typeof fakeTrainerPorts>;
let main: TrainerStore;

/** Two more actions for one slice: one draws an identifier, one fails. */
const cases = webAuth.cases as Record<string, unknown>;
/**
 * An identifier drawn inside a reduction would differ in each process if the draws were not tied
 * together, which is what DRAW brings to light.
 */
const testCases = {
  DRAW: () => ({ webAuthToken: uuidV4() }),
  FAIL: () => {
    throw new Error('This slice fails.');
  },
};

beforeEach(() => {
  vi.clearAllMocks();
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  // One mock takes all levels, so a test can count reports whatever their severity.
  setErrorReporter({ critical: reported, error: reported, warning: reported, info: reported });
  Object.assign(cases, testCases);
  ports = fakeTrainerPorts({ track, trainerWindow: { send: sendToTrainer } as never });
  // The ports must be set before the store is connected, because connecting registers its handlers
  // on the ports of that moment.
  setTrainerPorts(ports);
  main = createMainStore();
  replayActionMain(main);
});

afterEach(() => {
  // The cases belong to the slice module, not to one store, so they would otherwise stay for later
  // tests.
  for (const type of Object.keys(testCases)) delete cases[type];
  setErrorReporter();
  setTrainerPorts(undefined);
});

const openMirror = () => createMirror(ports.store.openWindow(), allSlices);
const tokenOf = (store: TrainerStore) => store.getState().webAuth.webAuthToken;

test('every process applies the actions of all sides once, in the main store’s order', () => {
  // No window is open yet, so the mirrors can know this token only from the state they read when
  // they start.
  main.dispatch(setWebAuthToken('before the windows'));
  const [one, two] = [openMirror(), openMirror()];
  expect(one.getState()).toEqual(main.getState());

  const applied: unknown[] = [];
  two.subscribe(() => applied.push(tokenOf(two)));
  one.dispatch(setWebAuthToken('from a window'));
  main.dispatch(dispatch => {
    dispatch(setWebAuthToken('from the main process'));
    dispatch(setWebAuthToken('and another'));
  });
  // A window that applied its own action at once and again on its return would list the first
  // token twice.
  expect(applied).toEqual(['from a window', 'from the main process', 'and another']);
  expect([main, one, two].map(tokenOf)).toEqual(Array(3).fill('and another'));
});

test.each<[string, Partial<StoreAction>, boolean]>([
  ['a local action stays', { meta: { scope: 'local' } }, false],
  ['a local action for the windows as well', { meta: { scope: 'local', overrideLocal: true } }, true],
  ['the flag may stand beside the type', { overrideLocal: true }, true],
])('%s', (_, fields, reachesWindows) => {
  const window = openMirror();
  // The fields come last and so replace any meta that the action creator has set.
  main.dispatch({ ...setSystemOS(RendererSupportedPlatforms.linux), ...fields });
  expect(main.getState().main.systemOS).toBe('linux');
  expect(window.getState().main.systemOS).toBe(reachesWindows ? 'linux' : undefined);
});

test('identifiers drawn in a reduction are the same everywhere, and new for every dispatch', () => {
  const window = openMirror();
  const action = { type: 'DRAW' };
  main.dispatch(action);
  const first = tokenOf(main);
  expect(tokenOf(window)).toBe(first);
  // The very same object is dispatched again, so an identifier remembered with the action would
  // show up as a repeated token.
  window.dispatch(action);
  expect(tokenOf(main)).not.toBe(first);
  expect(tokenOf(window)).toBe(tokenOf(main));
});

test('a slice that fails changes nothing and stops no channel', () => {
  const window = openMirror();
  // The main store sends the action to the window before it applies it, so the window has met the
  // failure by the time this throws.
  expect(() => main.dispatch({ type: 'FAIL' })).toThrow('This slice fails.');
  window.dispatch({ type: 'FAIL' });
  // One report comes from the window for the first action. The second action adds two: the
  // window's again, and that of the main process, which catches the error of an action sent by a
  // window.
  expect(reported).toHaveBeenCalledTimes(3);
  window.dispatch(setWebAuthToken('still in step'));
  expect([main, window].map(tokenOf)).toEqual(['still in step', 'still in step']);
});

test('a window waits for the result of a request, which no slice sees', async () => {
  const window = openMirror();
  const before = main.getState();
  // An answer takes the request and returns a thunk; what the thunk returns is the result the
  // window waits for.
  answer(toggleRecording, () => async () => 'toggled');
  // The arguments become fields of the request: sum(1, 2) carries a = 1 and b = 2, and the handler
  // returns 3.
  const sum = request('SUM', (a: number, b: number) => ({ a, b }));
  answer(sum, ({ a, b }) => dispatch => {
    dispatch(setWebAuthToken('by the handler'));
    return a + b;
  });
  expect(await window.dispatch(toggleRecording())).toBe('toggled');
  // The request changed nothing by itself; only what a handler dispatches reaches the slices.
  expect(main.getState()).toEqual(before);
  expect(await window.dispatch(sum(1, 2))).toBe(3);
  expect(tokenOf(window)).toBe('by the handler');
  // The request has no handler, and the failure in the main process must reach the waiting window
  // as a rejection.
  await expect(window.dispatch(backgroundAction('UNHEARD_OF'))).rejects.toThrow('Nothing carries out');
});

test('a window applies what happens before it is complete once it is, in the same order', async () => {
  const complete = Promise.withResolvers<void>();
  const window = createMirror(ports.store.openWindow(), allSlices, complete.promise);
  const applied: unknown[] = [];
  window.subscribe(() => applied.push(tokenOf(window)));
  main.dispatch(setWebAuthToken('first'));
  window.dispatch(setWebAuthToken('second'));
  // The second action has already gone through the main store, yet the window holds both back
  // until it is complete.
  expect(applied).toEqual([]);
  complete.resolve();
  await vi.waitFor(() => expect(applied).toEqual(['first', 'second']));
});

test('a route that an action asks for is shown, and the trainer knows whether it shows a form', () => {
  const desktop = ports.store.openWindow();
  const window = createMirror(desktop, allSlices);
  window.dispatch({
    ...setWebAuthToken('x'),
    navigationRequest: { path: getTestDetailsPath(), search: '?a' },
  });
  // The details path differs from the root path, so the flag turns false; the route itself is no
  // longer part of what the slices see.
  expect(window.getState().mainUI.isOnRootPath).toBe(false);
  expect(tokenOf(window)).toBe('x');
  main.dispatch(trainerNavigation(getRootPath()));
  expect(window.getState().mainUI.isOnRootPath).toBe(true);
  expect(sendToTrainer.mock.calls).toEqual([
    ['navigation-request', { path: '/trainer/test-details', search: '?a' }],
    ['navigation-request', { path: '/trainer' }],
  ]);
});

test('over the desktop’s channels, only the application’s own pages have a say', async () => {
  const desktop = new FakeDesktop();
  setTrainerPorts({ ...ports, store: desktopStorePort(desktop) });
  // The channels made before each test hang on the former port, so the store is connected once
  // more to the new one.
  replayActionMain(main);
  const { page } = desktop.createWindow({ width: 1, height: 1, title: '', bridge: 'local', processArgs: [] });
  await page.load('/trainer');
  const window = createMirror({ ...page.bridge, on: (...heard) => void page.bridge.on(...heard) }, allSlices);
  window.dispatch(setWebAuthToken('own'));
  expect([main, window].map(tokenOf)).toEqual(['own', 'own']);

  // The same window now shows a page from elsewhere: its action must not change the token, and its
  // request is rejected.
  await page.load('https://hosted.test/');
  expect(page.bridge.sendSync('store-state')).toBe('');
  page.bridge.send('store-action', setWebAuthToken('hosted'));
  await expect(page.bridge.invoke('store-request', toggleRecording())).rejects.toThrow('Nothing answers');
  expect(tokenOf(main)).toBe('own');
});

test('an analytics event is sent once, whichever window it comes from', () => {
  // The second window is there to receive the action too; applying it there must not send the
  // event again.
  const [one] = [openMirror(), openMirror()];
  one.dispatch(trackSegmentEvent('Razarevo Test Tried', { times: 1 }));
  expect(track.mock.calls).toEqual([[{ event: 'Razarevo Test Tried', properties: { times: 1 } }]]);
});
