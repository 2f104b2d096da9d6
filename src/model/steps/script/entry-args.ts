import { fieldsOf, placeIn, type WithPlace } from '../../page/index.ts';
import type { WithAnswer } from './key-press.ts';
import type { WithPause } from './press-args.ts';

/** How a text is entered, where it is not just typed. The place: where somebody has taken hold of a slider. */
export interface EntryArgs extends WithAnswer, WithPlace {
  /** Before letters of a text in an editor. */
  pauses?: readonly TextPause[];
}

interface TextPause extends WithPause {
  /** How many letters stood by then. */
  at: number;
}

function pausesIn(given: unknown): TextPause[] {
  if (!Array.isArray(given)) return [];
  return given
    .map(fieldsOf)
    .map(({ at, afterMs }) => ({ at: Number(at), afterMs: Number(afterMs) }))
    .filter(({ at, afterMs }) => at > 0 && afterMs > 0);
}

/** From the record that `enter_text("…", {isAnswered: true})` takes, or from anything with such members. */
export function entryArgsIn(given: unknown): EntryArgs {
  const { isAnswered, ...members } = fieldsOf(given);
  const pauses = pausesIn(members.pauses);
  return {
    ...(isAnswered === true && { isAnswered }),
    ...(pauses.length > 0 && { pauses }),
    ...placeIn(given),
  };
}
