import { uuidV4 } from '../../model/page/index.ts';

/**
 * The seed of every action on its way through a store. Identifiers that a reduction draws follow from it, and
 * the main process sends it to the windows beside the action: so all of them draw the same ones.
 */
const seeds = new WeakMap<object, string>();

export const setSeed = (action: object, seed: string): void => void seeds.set(action, seed);

export function drawSeed(action: object): string {
  const seed = uuidV4();
  seeds.set(action, seed);
  return seed;
}

export const seedOf = (action: object): string => seeds.get(action) ?? drawSeed(action);
