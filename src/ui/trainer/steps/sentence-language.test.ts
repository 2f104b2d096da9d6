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
  // As the step list has them, and as texts of a stored test.
  const japanese = sentences
    .flatMap(({ step, said }) => [said!, step!])
    .map(each => Array.from(sentenceIn('ja', each), ({ text }) => text).join(' '));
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

test.each([
  ['Set file input to "a,b.pdf","c"', 'Set file input to “a,b.pdf”, “c”'],
  ['Assert file downloaded\tAssert size equals 12', 'Assert file downloaded; assert size equals 12'],
])('%s is set as people write', (sentence, expected) => {
  const parts = sentenceIn('en', sentence);
  expect(parts.map(({ text }) => text).join('')).toBe(expected);
});

test.each([
  ['Click on the "Save" button', '「Save」ボタンを*クリック*'],
  ['Ctrl+Shift+click on the "Save" button', 'Ctrl+Shift を押しながら「Save」ボタンを*クリック*'],
  ['Enter "in the "x"" in the "Mail" text field', '「Mail」入力欄に「in the "x"」を*入力*'],
  ['Press it in the end in a text field', '入力欄で it in the end キーを*押す*'],
  [
    'Assert text of the second to last <li> element that meets the selected criteria equals "{{@total}} €"',
    '条件に合う後ろから 2 番目の <li> 要素のテキストが「{total} €」と等しいことを*確認*',
  ],
  [
    'Open the email sent from "a@b.c", received at "d@e.f", with the exact subject of "Hi"',
    '件名が「Hi」の「d@e.f」に届いた「a@b.c」からのメールを*開く*',
  ],
  [
    'Open the email sent from an address containing "shop", with a subject containing "Hi"',
    '件名に「Hi」を含む「shop」を含むアドレスからのメールを*開く*',
  ],
  [
    'Enter text "a" in the element with a slot with text "b"',
    'スロットのテキストが「b」の要素に「a」を*入力*',
  ],
  ['Assert "pathname" of current URL contains "/a"', '現在の URL のパスに「/a」が含まれることを*確認*'],
  ['This ELSE has no IF before it.', 'この ELSE の前に IF がありません。'],
  [
    'Something that nobody has foreseen in the "x" button',
    '*Something* that nobody has foreseen in the “x” button',
  ],
])('%s', (sentence, expected) => {
  const signs: Record<string, string> = { verb: '**', variable: '{}' };
  const shown = sentenceIn('ja', sentence).map(({ kind, text }) => {
    const [open = '', close = ''] = signs[kind] ?? '';
    return open + text + close;
  });
  expect(shown.join('')).toBe(expected);
});

/** A page gave the names. */
const button = say`the ${phraseOf('{} button', named('12" x 8"'))}`;
const total = say`the text of ${button}`;
const row = mobileElementPhrase({
  findType: 'find_one',
  findTarget: { selector: { android: { resourceId: 'app:id/row' } } },
} as never);
const claim = phraseOf('{} starts with {}', say`it`, quoted('Hi'));
test.each([
  [
    say`Could not find ${button}.`,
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
