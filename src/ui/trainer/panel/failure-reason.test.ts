import { beforeAll, expect, test } from 'vitest';
import { loadSentences } from '../steps/sentence-language.ts';
import { tellReason } from './failure-reason.ts';

beforeAll(() => loadSentences('ja'));

const text = (key: string, values = {}) => `${key} ${Object.values(values).join(' | ')}`.trim();

test.each([
  ['Could not find the "Buy" button.', 'reason.missing the "Buy" button'],
  ['Could not click the "Buy: now" button: it is disabled.', 'reason.disabled the "Buy: now" button'],
  [
    'Could not enter text into a field: the "Help" link covers it.',
    'reason.covered a field | the "Help" link',
  ],
  ['Could not open the page: it does not answer.', 'reason.page it does not answer.'],
  [
    'Assertion failed: The text of a heading is "Bye", but the test expects that it equals "Hi".',
    'reason.assertion reason.verdict.differs The text of a heading | Bye | equals | Hi',
  ],
  [
    'Could not open http://a.test/: it takes too long to load.',
    'reason.unopened http://a.test/ | reason.unopened.slow',
  ],
  [
    'Could not choose "Two" in the "List" list: it has no such option.',
    'reason.choice Two | the "List" list | reason.choice.missing',
  ],
  ['A sentence that no text knows.', 'A sentence that no text knows.'],
])('%s', (english, told) => expect(tellReason(text, english, 'en')).toBe(told));

test('a Japanese reason holds no English phrases', () => {
  const attempt = 'Looking for a button ("Two") with the closest match to model vorn has learned';
  expect(tellReason(text, attempt, 'ja')).toBe('reason.looking.closest 「Two」ボタン');
  const english =
    'Assertion failed: The text of the "Total" text field is "Bye", but the test expects that it starts with "Hi".';
  expect(tellReason(text, english, 'ja')).toBe(
    'reason.assertion reason.verdict.differs 「Total」テキストフィールドのテキスト | Bye | starts with | Hi | 値が「Hi」で始まる',
  );
});
