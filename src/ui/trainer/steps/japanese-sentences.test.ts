import { readFileSync } from 'node:fs';
import { glob } from 'node:fs/promises';
import { join } from 'node:path';
import { parseSync } from 'vite';
import { expect, test } from 'vitest';
import reasons from '../../../../resources/reasons.ja.json';
import sentences from '../../../../resources/sentences.ja.json';
import { elementPhrase, spokenKinds } from '../../../find/selectors/element-phrases.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { hasWording, tellInJapanese } from './japanese-sentences.ts';
import { loadSentences, sentenceIn } from './sentence-language.ts';

const root = join(import.meta.dirname, '../../..');

/** Words that a page's check or a request gives. */
const chosenWhileRunning = ['result', 'minor', 'moderate', 'serious', 'critical'];

interface Node {
  type?: string;
  [field: string]: unknown;
}

function* nodesIn(node: unknown): Generator<Node> {
  if (typeof node !== 'object' || node === null) return;
  if ('type' in node) yield node as Node;
  for (const child of Object.values(node)) yield* nodesIn(child);
}

/** What an expression can be without a call: of a choice, both ends. */
function* textsOf(node: Node): Generator<string> {
  if (node.type === 'Literal' && typeof node.value === 'string') yield node.value;
  if (node.type === 'ConditionalExpression') {
    yield* textsOf(node.consequent as Node);
    yield* textsOf(node.alternate as Node);
  }
  if (node.type === 'LogicalExpression') yield* textsOf(node.right as Node);
}

/** Every say`…` of the sources: its words, and the texts of ours in its gaps. */
async function phrasesInSources() {
  const phrases: { place: string; words: string; inGaps: string[] }[] = [];
  for await (const file of glob('**/*.{ts,tsx}', { cwd: root, exclude: ['**/*.test.*'] })) {
    const source = readFileSync(join(root, file), 'utf8');
    if (!source.includes('say`')) continue;
    for (const { type, tag, quasi } of nodesIn(parseSync(file, source).program)) {
      if (type !== 'TaggedTemplateExpression' || (tag as Node).name !== 'say') continue;
      const { quasis, expressions } = quasi as {
        quasis: { value: { cooked: string } }[];
        expressions: Node[];
      };
      const words = quasis.map(({ value }) => value.cooked).join('{}');
      phrases.push({ place: file, words, inGaps: expressions.flatMap(each => [...textsOf(each)]) });
    }
  }
  return phrases;
}

const slotsIn = (text: string) => text.match(/\{\{\w+\}\}/g) ?? [];

test('Japanese words stand for sentences that there are, with no gap that these do not have', async () => {
  const strange = Object.entries({ ...sentences, ...reasons }).filter(([english, japanese]) =>
    slotsIn(japanese).some(slot => !english.includes(slot)),
  );
  expect(strange).toEqual([]);
  const plain = (words: string) =>
    words
      .replace(/<\/?b>/g, '')
      .replace(/^(?:the|an?) /i, '')
      .trimEnd();
  const said = new Set((await phrasesInSources()).map(({ words }) => plain(words)));
  const unsaid = Object.keys(reasons).filter(
    english => !said.has(plain(english.replace(/\{\{\w+\}\}/g, '{}'))),
  );
  expect(unsaid).toEqual(chosenWhileRunning);
});

test('every sentence has Japanese words', async () => {
  const phrases = await phrasesInSources();
  expect(phrases.length).toBeGreaterThan(300);
  const unsaid = phrases.filter(({ words }) => !hasWording(words));
  expect(unsaid.map(({ place, words }) => `${place}: ${words}`)).toEqual([]);
  // English words in a gap would stay English: each choice is a phrase of its own.
  const inGaps = phrases.flatMap(({ place, inGaps }) => inGaps.map(text => `${place}: ${text}`));
  expect(inGaps.filter(text => /: .*[a-z]{2}/.test(text))).toEqual([]);
});

test('an element is called in Japanese whatever it is to people', () => {
  const told = (selector: ElementSelector) =>
    tellInJapanese(elementPhrase({ selector }))
      ?.map(({ text }) => text)
      .join('');
  const kinds = spokenKinds.flatMap(spoken_kind => [{ spoken_kind }, { spoken_kind, spoken_name: '-' }]);
  expect(kinds.filter(kind => /[a-z]/.test(told({ tag_name: 'i', ...kind }) ?? 'a'))).toEqual([]);
  const star = { tag_name: 'i', spoken_kind: 'star', spoken_place: '4', spoken_name: '部屋' };
  expect(told(star)).toBe('「部屋」の 4 番目の星');
});

test('a text of a record is shown at once, however its writer has put it together', async () => {
  await loadSentences('ja');
  const start = performance.now();
  const text = `Extract ${'a whose position equals the value of the '.repeat(8)}a!`;
  expect(sentenceIn('ja', text)).toEqual([{ kind: 'text', text }]);
  expect(performance.now() - start).toBeLessThan(5000);
});
