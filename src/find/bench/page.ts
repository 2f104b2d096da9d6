import { createFindOneSelector, Logger, toFindOneDescriptor } from '../index.ts';
import { replay } from '../testing/record-and-replay.ts';
import { findAllCalled } from './named-elements.ts';
import { pageChanges } from './page-changes.ts';
import { recordPlainly } from './plain-locators.ts';

const pressable = 'a[href], button, input:not([type=hidden]), select, textarea, [role=button]';

/** The element, nobody, or somebody else. */
export type Verdict = 'right' | 'none' | 'wrong';

export interface Trial {
  change: string;
  isGone: boolean;
  verdict: Verdict;
  isHeal: boolean;
  strict: Verdict;
  firstFit: Verdict;
}

const isShown = (element: Element) => {
  const { width, height } = element.getBoundingClientRect();
  return width > 2 && height > 2 && getComputedStyle(element).visibility === 'visible';
};
const shown = () => [...document.querySelectorAll(pressable)].filter(isShown);

/** The same numbers each time. */
function randomFrom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state * 16807) % 2147483647;
    return state / 2147483647;
  };
}

function record(element: Element) {
  const { selector } = createFindOneSelector(element, new Logger()).chosenElementSelectorCandidate;
  const selectors = [selector].flat().map((each, at) => ({ ...each, uuid: `selector-${at}` }));
  return toFindOneDescriptor(structuredClone(selectors.length > 1 ? selectors : selectors[0]!));
}

/** At once, and then late in the find. */
const replayLate = (descriptor: ReturnType<typeof record>) => replay(descriptor, 9500, 9000);

function judge(found: Element | undefined, now: Element | null): Verdict {
  if (!found) return 'none';
  return now && (found === now || found.contains(now) || now.contains(found)) ? 'right' : 'wrong';
}

/** Records elements all over the page, lets each change happen to a few of them, and looks for them again. */
export async function tryChanges(perChange: number): Promise<Trial[]> {
  const before = document.body.innerHTML;
  const count = shown().length;
  const random = randomFrom(7);
  const trials: Trial[] = [];
  for (const [change, apply] of Object.entries(pageChanges)) {
    for (let tries = 0, done = 0; tries < 40 && done < perChange; tries++) {
      document.body.innerHTML = before;
      const element = shown()[Math.floor(random() * count)]!;
      const descriptor = record(element);
      const plain = recordPlainly(element);
      const now = apply(element, random);
      if (now === undefined || (now && !isShown(now))) continue;
      done++;
      const { foundElement, isHeal } = await replayLate(descriptor);
      trials.push({
        change,
        isGone: now === null,
        verdict: judge(foundElement, now),
        isHeal,
        strict: judge(plain.strict(), now),
        firstFit: judge(plain.firstFit(), now),
      });
    }
  }
  return trials;
}

export type Recorded = ReturnType<typeof record>;

export async function recordCalled(calls: string[]): Promise<Recorded[]> {
  return (await findAllCalled(calls)).map(record);
}

/** `calls`: what the recorded ones are called now; null for those that have gone. */
export async function findRecorded(recorded: Recorded[], calls: (string | null)[]) {
  const there = await findAllCalled(calls.filter(call => call !== null));
  const results = [];
  for (const [at, each] of recorded.entries()) {
    const now = calls[at] === null ? null : there.shift()!;
    const { foundElement, isHeal } = await replayLate(each);
    const found = foundElement?.outerHTML.replace(/\s+/g, ' ').slice(0, 100) ?? '';
    results.push({ verdict: judge(foundElement, now), isHeal, found });
  }
  return results;
}
