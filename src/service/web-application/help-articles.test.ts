/*
 * Makes sure that the help topics linked from the ui and trainer sources have an article. It reads
 * the sources as text, gathers the topics with a pattern and looks each one up among the keys of
 * the articles.
 */
import { readFileSync } from 'node:fs';
import { glob } from 'node:fs/promises';
import { expect, test } from 'vitest';
import { articles } from './help-articles.ts';

/** Only where the trainer is an extension of the person's own browser. */
const ofExtension = 'training-tests-in-an-incognito-window';

test('whoever wants to learn more finds an article about it', async () => {
  const topics = new Set<string>();
  for await (const file of glob('src/{ui,trainer}/**/*.{ts,tsx}', { exclude: ['**/*.test.*'] })) {
    // Knows three ways of writing a link, so slug="snippets" yields "snippets". A topic in any
    // other form, such as one put together at run time, goes unnoticed.
    const links = readFileSync(file, 'utf8').matchAll(/(?:slug="|helpDoc: '|helpAddress\(')([\w-]+)/g);
    for (const [, topic] of links) topics.add(topic!);
  }
  topics.delete(ofExtension);
  // If the folders or the pattern stopped matching, the set would be empty and the next check
  // would pass without testing anything.
  expect(topics.size).toBeGreaterThan(0);
  // Comparing a list instead of a count makes a failure name the topics that lack an article.
  expect([...topics].filter(topic => !Object.hasOwn(articles, topic))).toEqual([]);
});
