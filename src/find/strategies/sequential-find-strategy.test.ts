/*
 * Checks which members a sequence of strategies asks, and whose result it hands back, depending on
 * the time already spent and on whether waiting is allowed. The fake members write to one shared
 * list, so the order of its entries is the order of the calls. Elapsed time is simulated by moving
 * the start of the find into the past, so no deadline has to be waited for.
 */
import { expect, test } from 'vitest';
import type { FindDescriptor } from '../../model/page/index.ts';
import { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { elementToFindResult } from '../action/find-results.ts';
import { getNowInMillis } from '../selectors/clock.ts';
import type { FindResult } from '../types.ts';
import { BaseFindStrategy } from './base-find-strategy.ts';
import { SequentialFindStrategy } from './sequential-find-strategy.ts';

const descriptor: FindDescriptor = { selector: { uuid: 'target', xpath: '//html[1]' } };

/** Finds nothing, and notes when it was asked and whether it might have waited. */
class Phase extends BaseFindStrategy {
  constructor(
    deadlineMs: number,
    readonly asked: string[],
  ) {
    super(deadlineMs, 100, 1, `until ${deadlineMs}`);
  }

  override async findByDescriptor(_descriptor: FindDescriptor, useTimeout: boolean): Promise<FindResult> {
    this.asked.push(`${this.getStrategyId()}${useTimeout ? ', may wait' : ''}`);
    return elementToFindResult(this.getStrategyId());
  }
}

// After 100,000 ms the first deadline of 50,000 is over: without waiting only the second member is
// asked, with waiting both are. After 200,000 ms no member is left, so the failure carries the id
// of the sequence itself.
test.each([
  [0, true, ['until 50000, may wait', 'until 150000, may wait'], 'until 150000'],
  [0, false, ['until 50000'], 'until 50000'],
  [100_000, true, ['until 50000, may wait', 'until 150000, may wait'], 'until 150000'],
  [100_000, false, ['until 150000'], 'until 150000'],
  [200_000, false, [], 'SequentialFindStrategy'],
])('%i ms into a find (may wait: %s) it asks %j', async (passedMs, useTimeout, expected, failedAs) => {
  const asked: string[] = [];
  const sequence = new SequentialFindStrategy([50_000, 150_000].map(deadline => new Phase(deadline, asked)));
  const configuration = new FindExecutionConfiguration(undefined, getNowInMillis() - passedMs);
  const result = await sequence.find(descriptor, configuration, useTimeout);
  expect(asked).toEqual(expected);
  expect(result).toMatchObject({ success: false, strategyId: failedAs });
});

test('A member that has given up on the element is passed over', async () => {
  const asked: string[] = [];
  const [first, second] = [new Phase(50_000, asked), new Phase(150_000, asked)];
  const configuration = new FindExecutionConfiguration();
  // The deadline of 50,000 ms is still ahead, so without this mark the first member would be the
  // one asked.
  configuration.setStrategyHasFinished(first.getInstanceId(), descriptor);
  await new SequentialFindStrategy([first, second]).find(descriptor, configuration, false);
  expect(asked).toEqual(['until 150000']);
});
