import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { click, control } from '../../../../test/page/person.ts';
import { show } from '../../../../test/page/show.tsx';
import { ApplyProxyToList, NetworkSetting, type SettingsMessage } from '../../../shell/channels/settings.ts';
import { createTrainerStore } from '../../../trainer/store/create-store.ts';

import SettingsWindow from './settings-window.tsx';

const proxy = { username: '', password: '', sslVerify: true, applyToRenderer: true };
const first = {
  browserSettings: { path: '', locale: '', timezone: '', enableExtensions: false },
  networkConfig: NetworkSetting.browser,
  applyProxyTo: ApplyProxyToList.vorn,
  proxyConfig: { ...proxy, url: '' },
};
const stored = {
  browserSettings: { ...first.browserSettings, locale: 'ja', pageInteractionSpeed: 'SLOW' },
  networkConfig: NetworkSetting.node,
  applyProxyTo: ApplyProxyToList.both,
  proxyConfig: { ...proxy, url: 'http://proxy.example', password: 'secret' },
  extraHttpHeaders: [],
  trainerSettings: {},
  updateSettings: {},
  mobileSettings: { iosPageSourceTimeoutSeconds: 60, androidPageSourceTimeoutSeconds: 60 },
};

test('a reset of browser and proxy changes the form alone until it is saved', async () => {
  const asked: SettingsMessage[] = [];
  const sendSync = (_channel: string, message: SettingsMessage) => {
    asked.push(message);
    return message.type === 'get'
      ? JSON.stringify(stored)
      : message.type === 'getFirst'
        ? JSON.stringify(first)
        : '';
  };
  vi.stubGlobal('desktopApi', { sendSync, send: () => {} });
  await show(
    <Provider store={createTrainerStore() as never}>
      <SettingsWindow />
    </Provider>,
  );
  const told = () => asked.map(({ type }) => type).filter(type => !type.startsWith('get'));

  expect(await control('Language of tested pages')).toHaveProperty('value', 'ja');
  await click('Reset browser and proxy');
  await vi.waitFor(async () => expect(await control('Language of tested pages')).toHaveProperty('value', ''));
  expect(told()).toEqual([]);
  await click('Save');
  await vi.waitFor(() => expect(told()).toEqual(['update']));
  expect(asked.at(-1)).toMatchObject({ beginsAnew: true, values: { ...first, trainerSettings: {} } });
  vi.unstubAllGlobals();
});
