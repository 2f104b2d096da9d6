import type { Caret } from '../model/page/index.ts';
import type { ChromeFrame } from './chrome/chrome-frame.ts';
import type { StepRun } from './step-run.ts';

/** By then a page has done what came of the step before, such as a search while somebody writes. */
const answeringMs = 1_000;

/** Editors look only now and then at what is selected, and nobody is with the mouse as soon as that. */
const noticingMs = 150;

/** For a button that does something to what is selected. */
export async function bringSelection(run: StepRun, frame: ChromeFrame, caret: Caret): Promise<void> {
  await bringCaret(run, frame, caret);
  const leftMs = run.session.lastStep.endedAt + noticingMs - performance.now();
  if (caret.to > caret.from && leftMs > 0) await run.pause(leftMs);
}

/** Whoever recorded the step saw where the caret was. False: the page keeps it from there. */
export function bringCaret(
  { session }: StepRun,
  frame: ChromeFrame,
  caret: Caret,
  actedAt = session.lastStep.endedAt,
): Promise<boolean> {
  const leftMs = actedAt + answeringMs - performance.now();
  return session.hosts.call(frame, 'bringCaret', [caret, Math.max(leftMs, 0)]);
}
