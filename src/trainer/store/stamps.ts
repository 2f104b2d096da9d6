import { uuidV4, withIdSource } from '../../model/page/index.ts';

/** What a reduction may need and must not make up itself: it has to come out the same in every process. */
export interface Stamp {
  /** The identifiers that the reduction draws follow from it. */
  seed: string;
  /** When the action was dispatched, in milliseconds since the epoch. */
  time: number;
}

/** The main process stamps every action, and sends the stamp to the windows beside the action. */
const stamps = new WeakMap<object, Stamp>();

export function stampAction(action: object, stamp: Stamp = { seed: uuidV4(), time: Date.now() }): Stamp {
  stamps.set(action, stamp);
  return stamp;
}

let reducing: Stamp | undefined;

export function reduceWithStamp<Result>(action: object, reduce: () => Result): Result {
  const outer = reducing;
  reducing = stamps.get(action) ?? stampAction(action);
  try {
    return withIdSource(reducing.seed, reduce);
  } finally {
    reducing = outer;
  }
}

/** The time that slices write down. */
export const timeOfReduction = (): number => reducing?.time ?? Date.now();
