import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { BaseMatcher } from '../match/base-matcher.ts';
import { Logger } from '../report/logger.ts';
import type { ElementLocator, LocatorDecorator } from '../types.ts';
import { withElementConstraints, withImplicitWait, withStabilityWait } from './decorators.ts';
import { Locator } from './locator.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const elements = Array.from({ length: 12 }, (_, at) => ({ at }) as unknown as Element);

/** Locates as many elements as the page has at that time. */
function locatorOver(countAt: (elapsedMs: number) => number): ElementLocator {
  const start = Date.now();
  const by = () => elements.slice(0, countAt(Date.now() - start));
  const details = { attributeCanonicalId: 'name' };
  return new Locator(details, new Map([['name', by]]), new BaseMatcher(details, ['name']));
}

/** How many elements it located, and after how many milliseconds. */
async function run(locator: ElementLocator, ...decorators: LocatorDecorator[]) {
  const start = Date.now();
  const located = locator.decorate(decorators).locate({ name: 'a' }, new Logger());
  const answer = located.then(candidates => [candidates?.size, Date.now() - start]);
  await vi.runAllTimersAsync();
  return answer;
}

test.each<[string, (elapsedMs: number) => number, LocatorDecorator, unknown[]]>([
  ['finds at once what is there', () => 2, withImplicitWait(1000), [2, 0]],
  ['tries once without a time-out', () => 0, withImplicitWait(0), [undefined, 0]],
  ['waits for what appears', ms => (ms < 350 ? 0 : 1), withImplicitWait(1000), [1, 400]],
  ['gives up in time', () => 0, withImplicitWait(1000), [undefined, 1000]],
  ['goes on trying until the last moment', ms => (ms < 975 ? 0 : 1), withImplicitWait(1000), [1, 980]],
  ['waits until a set is stable', () => 3, withStabilityWait(750, 5000), [3, 800]],
  ['starts anew when the set changes', ms => (ms < 300 ? 2 : 3), withStabilityWait(750, 5000), [3, 1100]],
  ['refuses what never rests', ms => 1 + ((ms / 100) % 2), withStabilityWait(750, 2000), [undefined, 2000]],
])('a wait %s', async (_, countAt, decorator, expected) => {
  expect(await run(locatorOver(countAt), decorator)).toEqual(expected);
});

test('too many elements are as good as none', async () => {
  expect(
    await run(
      locatorOver(() => 10),
      withElementConstraints(false, 10),
    ),
  ).toEqual([10, 0]);
  expect(
    await run(
      locatorOver(() => 11),
      withElementConstraints(false, 10),
    ),
  ).toEqual([undefined, 0]);
  expect(
    await run(
      locatorOver(() => 11),
      withElementConstraints(false, 10),
      withElementConstraints(false),
    ),
  ).toEqual([11, 0]);
});

test('a decorator that copies leaves the given locator alone', async () => {
  const locator = locatorOver(() => 4);
  const copy = withElementConstraints(false, 3, false)(locator);
  expect(copy.locateNoWait({ name: 'a' }, new Logger())).toBeUndefined();
  expect(locator.locateNoWait({ name: 'a' }, new Logger())?.size).toBe(4);
});
