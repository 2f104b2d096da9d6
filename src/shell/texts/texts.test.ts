import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { FakeDesktop } from '../../platform/testing/fake-desktop.ts';
import { I18nMessage } from '../channels/texts.ts';
import { desktop, setDesktop } from '../desktop.ts';
import { getLanguage, setLanguage } from '../settings/settings.ts';
import { mergeTexts, readTexts, writeTexts } from './text-files.ts';
import { changeLanguage, startTexts } from './texts.ts';
import { translate } from './translate.ts';

let folder: string;
beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'vorn-texts-'));
  const texts = { 'a.b': 'Open {{name}}', 'trainer:a': 'Train' };
  const merged = mergeTexts([
    { language: 'en', name: 'x.json', texts },
    { language: 'ja', name: 'x.json', texts: { 'a.b': '', 'trainer:a': '訓練' } },
  ]);
  writeTexts(merged, [folder]);
  setDesktop(new FakeDesktop());
  setLanguage('fr');
  await startTexts(folder);
});
afterAll(() => rmSync(folder, { recursive: true }));

test('English stands in for a language that is not spoken and for texts that are empty', async () => {
  expect(translate('trainer:a' as string)).toBe('Train');
  await changeLanguage('ja');
  expect(translate('trainer:a' as string)).toBe('訓練');
  expect(translate('a.b' as string, { name: '<A>' })).toBe('Open <A>');
});

test('every window and the main process hear of a new language; unknown ones become English', async () => {
  const app = desktop() as FakeDesktop;
  const window = app.createWindow({ width: 1, height: 1, title: '', bridge: 'local', processArgs: [] });
  const heard = vi.fn();
  app.channels.on(I18nMessage.LANGUAGE_CHANGED, [], heard);
  await changeLanguage('ja');
  for (const language of ['fr', 'JA', undefined]) {
    await changeLanguage(language);
    expect(getLanguage()).toBe('en');
  }
  expect(window.page.sent.slice(0, 2)).toEqual([
    ['language-changed', { language: 'ja' }],
    ['language-changed', { language: 'en' }],
  ]);
  expect(heard).toHaveBeenNthCalledWith(2, {}, { locale: 'en' });
});

test('every text of the application exists in every language', () => {
  expect(readTexts('resources/texts').problems).toEqual([]);
});

test('what is wrong with text files is told', () => {
  const file = (language: string, name: string, texts: Record<string, string>) => ({ language, name, texts });
  const { problems } = mergeTexts([
    file('en', 'a.json', { one: '1', two: '2', 'nowhere:x': '' }),
    file('ja', 'a.json', { one: '一', 'nowhere:x': '' }),
    file('en', 'b.json', { one: '1' }),
  ]);
  expect(problems).toEqual([
    'en/a.json: "nowhere" is no namespace',
    'ja/a.json: "nowhere" is no namespace',
    'ja/a.json: no text for two',
    'en/b.json: "one" stands in another file, too',
    'ja/b.json: missing',
  ]);
});
