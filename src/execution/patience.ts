import type { PageInteractionSpeed } from '../find/index.ts';
import { say } from '../model/page/index.ts';

/** How long things may take, in milliseconds. */
export interface Patience {
  /** Until an element is found. */
  find: number;
  /** Until an element that was found can be acted on. */
  act: number;
  /** Until an assertion holds. */
  assert: number;
  /** Until a condition's element is there: as often as not there is none. */
  condition: number;
}

const bySpeed: Record<PageInteractionSpeed, Patience> = {
  FAST: { find: 10_000, act: 5_000, assert: 2_000, condition: 1_000 },
  NORMAL: { find: 30_000, act: 10_000, assert: 5_000, condition: 3_000 },
  SLOW: { find: 45_000, act: 20_000, assert: 10_000, condition: 6_000 },
  SLOWER: { find: 60_000, act: 30_000, assert: 20_000, condition: 12_000 },
};

/** Somebody wants the test to stop: only what is there already counts. */
const hurried: Patience = { find: 1_500, act: 300, assert: 0, condition: 300 };

export const patienceFor = (speed: PageInteractionSpeed = 'NORMAL', isHurried = false): Patience =>
  isHurried ? hurried : bySpeed[speed];

/** People give up on a page that has shown no sign of life for so long, too. */
export const longestSilenceMs = 30_000;
export const silence = say`The page does not respond.`;
