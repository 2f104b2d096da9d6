/*
 * Pins down how a descriptor is prepared and how one find keeps its books. Descriptors go through
 * patchFindDescriptor, which turns wishes and hints into values to look for, or through the
 * stripping functions, which take page nodes out of descriptors and logs. The last tests cover
 * FindExecutionConfiguration: the arithmetic of its clock, and the notes on finished strategies
 * that a copy carries on separately.
 */
import { expect, test } from 'vitest';
import type { FindDescriptor } from '../../model/page/index.ts';
import { createFindResultLogEntry } from '../report/logger.ts';
import { FindExecutionConfiguration } from './execution-configuration.ts';
import { patchFindDescriptor } from './patch-descriptor.ts';
import { removeElementReferencesFromLogs, stripDescriptorReferences } from './strip-references.ts';

/**
 * The uuid 'u' is also the key under which the table below files the properties to wait for and
 * the hints.
 */
const save = { uuid: 'u', text: 'Save' };
const ancestor = { selector: { uuid: 'a', text: 'Form' } };

test('a descriptor without wishes is passed on as it is', () => {
  const descriptor: FindDescriptor = { selector: save };
  // toBe compares identity: with nothing to patch, the caller gets the same object and no copy.
  expect(patchFindDescriptor(descriptor)).toBe(descriptor);
});

// Each row gives a title, what the descriptor has besides its selector, and the text preference
// expected after patching.
test.each<[string, Omit<FindDescriptor, 'selector'>, unknown]>([
  [
    'an intended property keeps its recorded value',
    { configuration: { propertyPreferences: { text: { intended: true } } } },
    { intended: true, value: 'Save' },
  ],
  [
    'a value of its own stays',
    { configuration: { propertyPreferences: { text: { intended: true, value: 'Done' } } } },
    { intended: true, value: 'Done' },
  ],
  [
    'what is not intended stays',
    { configuration: { propertyPreferences: { text: { comparator: 'contains' } } } },
    { comparator: 'contains' },
  ],
  [
    'a property to wait for is intended',
    { findOptions: { waitUntil: { timeoutSeconds: 5, properties: { u: ['text'] } } } },
    { intended: true, value: 'Save' },
  ],
  [
    'hints come before recorded values',
    {
      findOptions: { hints: { selectorSubstitutions: { u: { text: 'Store' } } } },
      configuration: { propertyPreferences: { text: { intended: true } } },
    },
    { intended: true, value: 'Store' },
  ],
])('patching: %s', (_, descriptor, expected) => {
  const given = { selector: save, ...descriptor };
  // Cloned before patching, so that the last check notices a change made in place. Rows without a
  // configuration clone undefined and so check that none is added to the given descriptor.
  const recorded = structuredClone(given.configuration);
  expect(patchFindDescriptor(given).configuration?.propertyPreferences?.text).toEqual(expected);
  expect(given.configuration).toEqual(recorded);
});

test('ancestors get their intended values only under a target with preferences', () => {
  const intending = { ...ancestor, configuration: { propertyPreferences: { text: { intended: true } } } };
  // The optional chaining turns a missing link into undefined, which is what the second check
  // expects.
  const auxiliaryValue = (descriptor: FindDescriptor) =>
    patchFindDescriptor(descriptor).auxiliaryDescriptors?.[0]?.configuration?.propertyPreferences?.text
      ?.value;
  const target = { selector: save, auxiliaryDescriptors: [intending] };
  // Empty preferences on the target are enough: what counts is that they exist, not that they wish
  // for something.
  expect(auxiliaryValue({ ...target, configuration: { propertyPreferences: {} } })).toBe('Form');
  expect(auxiliaryValue(target)).toBeUndefined();
});

test('no page node stays in a descriptor or a log', () => {
  // A plain object will do for a node here, as it is only carried around and compared by identity.
  const node = {} as Node;
  const withNode = { ...save, currentContextNode: node };
  const descriptor = {
    selector: withNode,
    originalSelector: withNode,
    overrides: [{ selector: withNode }],
    auxiliaryDescriptors: [{ selector: withNode }],
  };
  expect(stripDescriptorReferences(descriptor)).toEqual({
    selector: save,
    originalSelector: save,
    overrides: [{ selector: save }],
    auxiliaryDescriptors: [{ selector: save }],
  });
  // Stripping works on a copy: the find may still need the node in the descriptor it was given.
  expect(descriptor.selector.currentContextNode).toBe(node);

  const entry = createFindResultLogEntry('debug', 'info', '', 'internal', { targetSelector: withNode });
  // Log entries, unlike descriptors, are changed in place, so the check reads the same entry
  // again. The second entry is made without a context, which the removal has to cope with.
  removeElementReferencesFromLogs([entry, createFindResultLogEntry('debug', 'info', '')]);
  expect(entry.context).toEqual({ targetSelector: save });
});

test('the time that is left is bounded by the find and by the strategy', () => {
  const started = (ago: number) => new FindExecutionConfiguration(30_000, Date.now() - ago);
  // The smaller bound wins: min(30,000, 5,000) less 2,000 used leaves 3,000. The precision of -2
  // allows a deviation of less than 50 ms for the time the test itself takes.
  expect(started(2000).waitTimeRemainingMs(5000)).toBeCloseTo(3000, -2);
  // 5,000 less 6,000 would be -1,000; the remainder stops at 0.
  expect(started(6000).waitTimeRemainingMs(5000)).toBe(0);
  expect(started(0).waitTimeRemainingMs(0)).toBe(0);
  expect(new FindExecutionConfiguration().getMaxWaitTimeWithDefault()).toBe(30_000);
  // A start time of 0 is kept, because a default parameter replaces undefined and not 0.
  expect(new FindExecutionConfiguration(undefined, 0).findStartTimeMs).toBe(0);
});

test('a strategy finishes for one selector in one node; copies go their own way', () => {
  const configuration = new FindExecutionConfiguration(undefined, 1000, 900);
  const nodes = [{}, {}] as [Node, Node];
  const find = (uuid: string, currentContextNode?: Node): FindDescriptor => ({
    selector: { uuid, ...(currentContextNode && { currentContextNode }) },
  });
  configuration.setStrategyHasFinished('s', find('u', nodes[0]));
  // An empty uuid is filed under a fixed substitute key, so a selector without a name can be
  // marked and asked for like another.
  configuration.setStrategyHasFinished('s', find(''));
  const copy = configuration.copy();
  // The copy has its own entries, so taking the mark back here must leave the original at true.
  copy.setStrategyHasFinished('s', find('u', nodes[0]), false);

  expect(configuration.getStrategyHasFinished('s', find('u', nodes[0]))).toBe(true);
  expect(configuration.getStrategyHasFinished('s', find('u', nodes[1]))).toBe(false);
  expect(configuration.getStrategyHasFinished('t', find('u', nodes[0]))).toBe(false);
  expect(configuration.getStrategyHasFinished('s', find(''))).toBe(true);
  expect(copy.candidateTracker).toBe(configuration.candidateTracker);
  expect(configuration.copy(true).candidateTracker).not.toBe(configuration.candidateTracker);
  // The copy's step starts at 1000, the start of the find, and not at the 900 given to the
  // original.
  expect(copy.stepStartTimeMs).toBe(1000);
});
