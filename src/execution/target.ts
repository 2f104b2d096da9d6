import type { ChromeFrame } from './chrome/chrome-frame.ts';
import type { StepFind } from './contract.ts';

/** An element that a step has found. */
export interface Target {
  frame: ChromeFrame;
  /** Under which the frame's host keeps it. */
  key: string;
  /** As the step's sentence names it: the "Save" button. */
  phrase: string;
  find: StepFind;
}

/** The element has left the page since it was found; the page may have drawn it anew. */
export class TargetGone extends Error {}
