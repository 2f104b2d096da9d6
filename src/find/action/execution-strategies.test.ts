/*
 * Checks the time budgets of the strategy trees without running a find. The expected numbers come
 * from two sources, the timeout of the step and the time the user wants to wait, and the larger
 * demand decides. The last test asks getTotalWaitTimeMs for the end of a whole find, which also
 * depends on whether healing is allowed.
 */
import { expect, test } from 'vitest';
import type { FindDescriptor } from '../../model/page/index.ts';
import { SequentialFindStrategy } from '../strategies/sequential-find-strategy.ts';
import { FindExecutionConfiguration } from './execution-configuration.ts';
import { createUnifiedExecutionStrategy, getTimeoutsForEeRepeatedStrategy } from './execution-strategies.ts';
import { getTotalWaitTimeMs } from './total-wait-time.ts';

const waitingFor = (timeoutSeconds: number): FindDescriptor => ({
  selector: { uuid: 'target' },
  findOptions: { waitUntil: { timeoutSeconds } },
});

// The four numbers stand in the order of the returned members: repeated, summary, heal, full. In
// the last row half of 10,000 gives 5,000, and the summary gets 3,000 because a fifth of the
// timeout, 2,000, is less.
test.each([
  [undefined, 60_000, [30_000, 4_000, 48_000, 60_000]],
  [60_000, 60_000, [60_000, 63_000, 66_000, 70_000]],
  [undefined, 10_000, [5_000, 3_000, 8_000, 10_000]],
])('Budgets of a configured find that waits %s ms within %i ms', (waitUntil, timeout, expected) => {
  expect(Object.values(getTimeoutsForEeRepeatedStrategy(waitUntil, timeout))).toEqual(expected);
});

// A wait of 60 s lifts the total to 70,000, while one of 1 s fits into the 30,000 of the step. The
// fraction in the first row shows that the total is rounded up.
test.each([
  [waitingFor(0), 30_000.4, [30_001, 15_000, 15_000, 15_000, 15_000, 30_001], 30_001],
  [waitingFor(60), 30_000, [70_000, 60_000, 60_000, 15_000, 15_000, 70_000], 70_000],
  [waitingFor(1), 30_000, [30_000, 1_750, 1_000, 15_000, 15_000, 30_000], 30_000],
])(
  'The phases of a replayed find follow from how long it is to wait',
  (descriptor, timeout, phases, total) => {
    const tree = createUnifiedExecutionStrategy(timeout, descriptor);
    const configuration = new FindExecutionConfiguration();
    // The tree uses one chain in all its roles, so looking at the one for a lone target is enough.
    const chain = tree.loneTargetStrategy as SequentialFindStrategy;
    expect(chain).toBeInstanceOf(SequentialFindStrategy);
    const deadlineOf = (strategy: unknown) =>
      (strategy as typeof tree).getWaitTimeout(descriptor, configuration);
    expect(chain.strategies.map(deadlineOf)).toEqual(phases);
    expect(deadlineOf(tree)).toBe(total);
  },
);

test.each([
  ['the user waits for nothing', {}, undefined, 30_000],
  ['the element may heal afterwards', { text: { intended: true } }, true, 70_000],
  ['no other element will do', { text: { intended: true } }, false, 60_750],
  ['the element is found by its looks', {}, false, 70_000],
])('A find ends in time where %s', (_, propertyPreferences, isAutoHealAuthorized, expected) => {
  // An undefined permission also selects a wait of 0; the other rows wait for 60 s.
  const { findOptions, ...wanted } = waitingFor(isAutoHealAuthorized === undefined ? 0 : 60);
  const autoHealOptions = isAutoHealAuthorized === undefined ? {} : { isAutoHealAuthorized };
  const descriptor = {
    ...wanted,
    configuration: { propertyPreferences },
    findOptions: { ...findOptions, autoHealOptions },
  };
  // With an intended text and no healing, the find ends 750 ms after the 60,000 waited for; the
  // other two waiting finds keep the full 70,000.
  expect(getTotalWaitTimeMs(descriptor, 30_000)).toBe(expected);
});
