import { awaitAnswers } from './answers-to-step.ts';
import { isGone } from './chrome/script-worlds.ts';
import type { Target } from './finding/target.ts';
import type { StepRun } from './step-run.ts';

/** What a page shows for a text is there by then, and the text has left its field. */
const showingMs = 1_500;

/** Pages let somebody write in peace before they look for what may be meant. */
const suggestingMs = 700;
const choosingKeys = ['ArrowDown', 'ArrowUp', 'Enter', 'Tab'];

/** Lists at the caret are filtered between two letters, and nobody chooses from them sooner. */
const filteringMs = 80;

/** The server may be asked for entries as soon as the first letters stand. */
const firstLettersMs = 500;
const longestAnswerMs = 5_000;

/** For a key that was pressed once the page had shown something to choose from. */
export async function awaitEntries({ session }: StepRun, { frame, key }: Target): Promise<void> {
  const leftMs = session.wroteAt + showingMs - performance.now();
  if (leftMs > 0) await session.hosts.call(frame, 'awaitElements', [leftMs]);
  if (!session.retriesAreOff) await session.hosts.call(frame, 'awaitLayer', [key, longestAnswerMs]);
}

/** For a text that was written once the page had taken the last one out of the field. */
export async function awaitEmptied({ session, frame }: StepRun): Promise<void> {
  const leftMs = session.lastStep.endedAt + showingMs - performance.now();
  if (leftMs > 0) await session.hosts.call(frame, 'awaitEmptied', [leftMs]);
}

/** Whoever chooses among entries has seen those for all that they wrote, also in steps that say nothing of it. */
export async function awaitSuggestions(run: StepRun, { frame, key }: Target, pressed: string): Promise<void> {
  if (!choosingKeys.includes(pressed)) return;
  const { wroteAt, hosts } = run.session;
  const left = (milliseconds: number) => wroteAt + milliseconds - performance.now();
  const isSuggested = left(suggestingMs) > 0 && (await hosts.call(frame, 'suggests', [key, pressed]));
  const leftMs = left(isSuggested ? suggestingMs : filteringMs);
  if (leftMs > 0) await run.pause(leftMs);
  await awaitAnswers(run, wroteAt - firstLettersMs, longestAnswerMs);
}

/** Before the next letter. False where nobody writes: there each is a key that does something. */
export async function awaitLetter({ session }: StepRun, { frame }: Target): Promise<boolean> {
  try {
    return await session.hosts.call(frame, 'takesLetter', []);
  } catch (error) {
    if (isGone(error)) return false;
    throw error;
  }
}

/** Before the next key: editors look only between two frames where the caret is, and no hand is quicker. */
export async function awaitEffect(run: StepRun, { frame, key }: Target, pressedAt: number): Promise<void> {
  try {
    await run.session.hosts.call(frame, 'hearKey', [key]);
  } catch (error) {
    // The key has closed the page, and the others meant the next one.
    if (!isGone(error)) throw error;
  }
  await awaitAnswers(run, pressedAt);
}
