import { beforeAll, expect, test, vi } from 'vitest';
import { ElementSelectorStore } from '../../../find/selectors/index.ts';
import { capitalized, named, phraseOf, quoted, say } from '../../../model/page/index.ts';
import {
  EnterTextStep,
  generateHumanizedSteps,
  translateToVornStepV2,
  ZerezuzezoImporter,
} from '../../../model/steps/index.ts';
import { mobileElementPhrase } from '../../../model/steps/mobile-find-phrase.ts';
import { storedLines } from '../../../model/steps/testing/stored-lines.ts';
import { loadSentences, sentenceIn, tellIn } from './sentence-language.ts';

beforeAll(() => loadSentences('ja'));

/** Names are the same in every language. */
const names =
  /「.*?」|変数 [\w.]+|<\w+>|CSS|JavaScript|Cookie|vorn|true|MIME|Mac: Cmd|https:\S+|(?<=確認 ?：).*/gs;

test('every kind of step is described in Japanese, from the first word to the last', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const lines = storedLines.filter(([name]) => !['EvaluateFlow', 'unknown_verb'].includes(name));
  const importer = new ZerezuzezoImporter({ steps: [], flowSelectors: new ElementSelectorStore() });
  importer.run({ script: lines.map(([, line]) => line).join('\n') });
  const find = { findType: 'find_one', findTarget: { selector: { android: { text: 'Save' } } } };
  const onDevice = Object.entries({
    Tap: { find },
    EnterText: { find, text: 'a' },
    Scroll: { scrollType: 'scroll_device_screen', scrollDirection: 'down' },
    SetOrientation: { orientation: 'LANDSCAPE' },
    PushFile: { files: [{ file: { id: 'f', name: 'a.png' }, path: '/sd' }] },
    OpenLink: { url: 'https://a.b' },
    ...Object.fromEntries(
      ['HideKeyboard', 'NavigateBack', 'NavigateHome', 'OpenApp', 'PrepareSession'].map(name => [name, {}]),
    ),
  }).map(([stepName, vornStep]) => translateToVornStepV2({ stepName, vornStep }));
  const sentences = generateHumanizedSteps([], [...importer.flowSteps.steps, ...onDevice], {});
  const japanese = sentences.map(({ said }) =>
    Array.from(sentenceIn('ja', said!), ({ text }) => text).join(' '),
  );
  expect(japanese.filter(text => /[a-z]{2}/.test(text.replace(names, '')))).toEqual([]);
});

test.each(['12" x 8"', '5" pipe', 'C:\\', 'the "b" list'])('%s is one name, whatever stands in it', name => {
  const find = { type: 'find_one', selector: { selector_type: 'element', tag_name: 'input', label: name } };
  const step = new EnterTextStep(find as never, name);
  const [sentence] = generateHumanizedSteps([], [step], {});
  const names = (language: string) =>
    sentenceIn(language, sentence!.said!).flatMap(({ kind, text }) =>
      /target|value/.test(kind) ? text : [],
    );
  expect(names('en')).toEqual([`“${name}”`, `“${name}”`]);
  expect(names('ja')).toEqual([`「${name}」`, `「${name}」`]);
});

test('what a record has as a text alone is shown as it stands, with names and variables drawn', () => {
  const drawn = (language: string) => sentenceIn(language, 'Assert "{{@total}} €" of "a"\tAssert size');
  expect(drawn('ja')).toEqual(drawn('en'));
  expect(drawn('en').map(({ kind, text }) => `${kind}: ${text}`)).toEqual([
    'text: Assert “',
    'variable: total',
    'text:  €” of “a”; assert size',
  ]);
});

const button = 'selector_type: "element", tag_name: "button", text: "Save"';
const mail = '{selector: {selector_type: "email", subject: "Hi", from: "a@b.c"}}';
test.each([
  [`find_one({selector: {${button}}}).click()`, '「Save」ボタンを*クリック*'],
  [
    `find_one({selector: {${button}}}).extract_attribute("innerText").evaluate_condition("equals", "{{@total}} €").assert()`,
    '「Save」ボタンのテキストが「{total} €」と等しいことを*確認*',
  ],
  [`find_email(${mail}).open_email("t")`, '件名が「Hi」の「a@b.c」からのメールを*開く*'],
])('%s', (line, expected) => {
  const importer = new ZerezuzezoImporter({ steps: [], flowSelectors: new ElementSelectorStore() });
  importer.run({ script: line });
  const [sentence] = generateHumanizedSteps([], importer.flowSteps.steps, {});
  const signs: Record<string, string> = { verb: '**', variable: '{}' };
  const shown = sentenceIn('ja', sentence!.said!).map(({ kind, text }) => {
    const [open = '', close = ''] = signs[kind] ?? '';
    return open + text + close;
  });
  expect(shown.join('')).toBe(expected);
});

/** A page gave the names. */
const sizedButton = say`the ${phraseOf('{} button', named('12" x 8"'))}`;
const total = say`the text of ${sizedButton}`;
const row = mobileElementPhrase({
  findType: 'find_one',
  findTarget: { selector: { android: { resourceId: 'app:id/row' } } },
} as never);
const claim = phraseOf('{} starts with {}', say`it`, quoted('Hi'));
test.each([
  [
    say`Could not find ${sizedButton}.`,
    'Could not find the “12" x 8"” button.',
    '「12" x 8"」ボタンが見つかりません。',
  ],
  [
    say`${capitalized(total)} is ${quoted('Bye')}, but the test expects that ${claim}`,
    'The text of the “12" x 8"” button is “Bye”, but the test expects that it starts with “Hi”',
    '「12" x 8"」ボタンのテキストは「Bye」ですが、テストでは値が「Hi」で始まる必要があります',
  ],
  [
    say`Could not find ${row} on the screen.`,
    'Could not find the element with resource ID “row” on the screen.',
    '画面にリソース ID が「row」の要素が見つかりません。',
  ],
  ['An older record says "so".', 'An older record says “so”.', 'An older record says “so”.'],
])('what went wrong is told in both languages', (said, english, japanese) => {
  expect([tellIn('en', said), tellIn('ja', said)]).toEqual([english, japanese]);
});
