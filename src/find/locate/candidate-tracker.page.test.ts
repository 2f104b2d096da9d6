/*
 * Checks the tracker against a small page with two paragraphs and a clock set by hand. The tests
 * cover identity and times across polls, XPaths after siblings were inserted, elements that have
 * left the page, and paths relative to a context node.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { FindStrategy } from '../types.ts';
import { CandidateTracker } from './candidate-tracker.ts';

const strategy = {} as FindStrategy;
/**
 * There is no variant id here, so candidates carry the selector's uuid as their
 * `selectorVariantId`.
 */
const descriptor = { selector: { uuid: 'u' } };

let time: number;
beforeEach(() => {
  document.body.innerHTML = '<div id="list"><p>One</p><p>Two</p></div>';
  time = 1000;
  // A clock that adds `timeOrigin` to `performance.now()` reads exactly `time`.
  vi.spyOn(performance, 'now').mockImplementation(() => time - performance.timeOrigin);
  return () => vi.restoreAllMocks();
});

/**
 * Functions rather than elements, because the paragraphs are made anew before each test.
 */
const [first, second] = [() => document.querySelector('p')!, () => document.querySelectorAll('p')[1]!];

// Located at 1000, unchanged at 2000, new text at 3000, unchanged at 4000: the last change stays
// at 3000 while the last sighting moves on to 4000.
test('an element stays the same candidate through all polls; its changes are noticed', () => {
  const tracker = new CandidateTracker();
  const element = second();
  const [candidate] = tracker.getAndTrackCandidates([element], descriptor, strategy);
  const id = tracker.getCandidateId(element);
  time = 2000;
  tracker.getAndTrackCandidates([element], descriptor, strategy);
  time = 3000;
  element.textContent = 'Three';
  tracker.getAndTrackCandidates([element], descriptor, strategy);
  time = 4000;
  tracker.getAndTrackCandidates([element], descriptor, strategy);

  expect(candidate).toMatchObject({
    score: 0,
    selectorVariantId: 'u',
    xpath: '//html[1]/body[1]/div[1]/p[2]',
  });
  expect(candidate!.attributes.text).toBe('Two');
  expect(tracker.getFirstSelector(element)!.text).toBe('Two');
  expect(tracker.getCandidateId(element)).toBe(id);
  expect(tracker.getFirstLocatedTime(element)).toBe(1000);
  expect(tracker.getLastChangedTime(element)).toBe(3000);
  expect(tracker.getLastLocatedTime(element)).toBe(4000);
});

test('a path is read anew in each batch, since the page goes on loading', () => {
  const tracker = new CandidateTracker();
  const element = first();
  tracker.getAndTrackCandidates([element], descriptor, strategy);
  // The new sibling pushes the element from `p[1]` to `p[2]`; a path kept from the first batch
  // would still say `p[1]`.
  element.before(document.createElement('p'));
  const [moved] = tracker.getAndTrackCandidates([element], descriptor, strategy);
  expect(moved!.xpath).toBe('//html[1]/body[1]/div[1]/p[2]');
  element.before(document.createElement('p'));
  expect(tracker.generateAndTrackSelector(element, descriptor.selector).xpath).toContain('/p[3]');
});

test('only elements that are still in the page are offered for evaluation', () => {
  const tracker = new CandidateTracker();
  const gone = first();
  tracker.getAndTrackCandidates([gone, second()], descriptor, strategy);
  gone.remove();
  expect(tracker.getAllConnectedCandidates('u').map(({ selector }) => selector.text)).toEqual(['Two']);
  // A uuid that was never tracked gives an empty list rather than an error.
  expect(tracker.getAllConnectedCandidates('other')).toEqual([]);
});

test('paths from the node that the find runs in', () => {
  const tracker = new CandidateTracker();
  const relativeFrom = (currentContextNode: Node) =>
    tracker.generateSelector(first(), { uuid: 'u', currentContextNode }).relative_xpath;
  expect(relativeFrom(document.querySelector('#list')!)).toBe('./p[1]');
  // A sibling does not contain the element, and the document below is no element, so neither gives
  // a relative path.
  expect(relativeFrom(second())).toBeUndefined();
  expect(relativeFrom(document)).toBeUndefined();
});
