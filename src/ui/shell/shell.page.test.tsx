import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { click } from '../../../test/page/person.ts';
import { setErrorReporter } from '../../model/page/reporting.ts';
import { TRAINER_WINDOW_MARKER } from '../../shell/channels/local-pages.ts';
import { I18nMessage } from '../../shell/channels/texts.ts';
import { createTrainerStore } from '../../trainer/store/create-store.ts';
import { getRootPath } from '../../trainer/store/navigation.ts';
import { setCurrentWorkspace } from '../../trainer/store/slices/organizations.ts';
import { receiveSelf } from '../../trainer/store/slices/user.ts';
import { NAVIGATION_REQUEST_MESSAGE } from '../../trainer/store/sync-channels.ts';
import { Application } from './application.tsx';
import { contentPolicy } from './content-policy.ts';
import { guideScript } from './guides/agent.ts';
import { hasTrainerScreen } from './screens.tsx';
import { followLanguage, i18n, startTexts } from './texts/i18n.ts';

const listeners = new Map<string, (...args: any[]) => void>();
const send = vi.fn();
const own = location.href;
let root: Root | undefined;

beforeEach(() => {
  send.mockClear();
  listeners.clear();
  window.__vorn_envConfig = {
    baseApiUrl: 'http://api',
    basePendoTrackingURL: 'http://g',
    env: 'test',
    version: '1',
  };
  window.desktopApi = {
    send,
    sendSync: () => '',
    invoke: async () => 'token',
    on: (channel, listener) => void listeners.set(channel, listener),
    initialAppLanguage: 'en',
    processArgs: [TRAINER_WINDOW_MARKER],
  };
});

afterEach(async () => {
  root?.unmount();
  history.replaceState(null, '', own);
  setErrorReporter();
  vi.unstubAllGlobals();
});

async function open(path: string) {
  history.replaceState(null, '', path);
  if (!i18n.isInitialized) await startTexts('en');
  const dispatched: string[] = [];
  const store = createTrainerStore([
    () => next => action => {
      dispatched.push((action as { type: string }).type);
      return next(action);
    },
  ]);
  const place = document.body.appendChild(document.createElement('div'));
  root = createRoot(place);
  root.render(<Application store={store} />);
  return { store, dispatched, place };
}

test('a window tells that it is there, and goes where the main process sends it', async () => {
  const reported = vi.fn();
  setErrorReporter({ critical: reported, error: reported, warning: reported, info: reported });
  const { dispatched, place } = await open('/');
  await vi.waitFor(() => expect(place.querySelector('[aria-busy]')).not.toBeNull());
  expect(dispatched.filter(type => type === 'B_MAIN_TRAINER_UI_LOADED')).toHaveLength(1);

  listeners.get(NAVIGATION_REQUEST_MESSAGE)!({ path: '/trainers/all', search: '?a=1' });
  const closed = vi.spyOn(window, 'close').mockImplementation(() => {});
  await click('Close window');
  expect(closed).toHaveBeenCalled();
  expect(place.textContent).toContain('Page /trainers/all does not exist :(');
  expect(location.search).toBe('?a=1');
  expect(reported.mock.calls).toEqual([
    ['Razarevo user ended up on a non-matched path', undefined, { pathname: '/trainers/all' }],
  ]);
});

test('the guides start once the account is known, and hear of the language', async () => {
  const account = { id: 'a', name: 'Shop', vorn_plan_type: 'trial' };
  vi.stubGlobal('fetch', async () => Response.json(account));
  const updateOptions = vi.fn();
  const agent = {
    initialize: vi.fn(({ events }) => {
      events.ready();
      events.guidesLoaded();
    }),
    updateOptions,
    isReady: () => true,
    findGuideById: () => undefined,
    location: { setUrl: vi.fn() },
  };
  window.pendo = agent;
  const { store } = await open('/');
  followLanguage();
  store.dispatch(setCurrentWorkspace('w1'));
  store.dispatch(receiveSelf({ id: 'u', email: 'u@example.com' } as never));

  await vi.waitFor(() => expect(agent.initialize).toHaveBeenCalledOnce());
  expect(agent.initialize.mock.lastCall?.[0]).toMatchObject({
    visitor: { id: 'u', full_name: 'unknown', locale: 'en', appVersion: '1' },
    account: { id: 'a', is_paying: false, plan: 'trial', workspaceId: 'w1' },
    location: { setUrl: 'http://g/' },
  });
  expect(send.mock.calls).toEqual([
    ['trainer-pendo-is-ready'],
    ['trainer-pendo-guides-loaded', { appropriateWalkthroughGuideLoaded: false }],
  ]);
  listeners.get(I18nMessage.LANGUAGE_CHANGED)!({ language: 'ja' });
  await vi.waitFor(() => expect(updateOptions.mock.lastCall?.[0].visitor.locale).toBe('ja'));
  expect(document.documentElement.lang).toBe('ja');
  expect(i18n.t('button.cancel')).toBe('キャンセル');
  await i18n.changeLanguage('en');
});

test('a text that Japanese lacks is shown in English, and one that nobody wrote as its key', async () => {
  if (!i18n.isInitialized) await startTexts('en');
  await i18n.changeLanguage('ja');
  i18n.addResource('ja', 'trainer', 'a.b', '');
  i18n.addResource('en', 'trainer', 'a.b', 'Step {{n}} <b>');
  expect(i18n.t('trainer:a.b', { n: '&1' })).toBe('Step &1 <b>');
  expect(i18n.t('trainer:nobody.wrote.it')).toBe('nobody.wrote.it');
  await i18n.changeLanguage('en');
});

test('only the named guide service may add a script', () => {
  expect(guideScript('http://guides.example/agent.js')).toBeUndefined();
  expect(guideScript('agent.js')).toBeUndefined();
  expect(contentPolicy(undefined)).toMatch(/^script-src 'self';/);
  expect(contentPolicy(guideScript('https://guides.example/agent.js?key=1'))).toMatch(
    /^script-src 'self' https:\/\/guides\.example;/,
  );
});

test('a form that does not exist yet has no screen', () => {
  expect(hasTrainerScreen(`${getRootPath()}/nobody/create`)).toBe(false);
});
