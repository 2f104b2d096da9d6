import type { ElementSelector, FindElementDescriptor, Phrase } from '../../model/page/index.ts';
import type { HoldArgs } from '../../model/steps/script/index.ts';
import type { ChromeFrame } from '../chrome/chrome-frame.ts';
import type { StepFind } from '../contract.ts';
import type { Point, ReadAnswer } from '../page-host/contract.ts';

export interface ElementLooks {
  selector: ElementSelector;
  /** Its text is another one. */
  saysElse: boolean;
}

/** An element that a step has found. */
export interface Target {
  frame: ChromeFrame;
  /** Under which the frame's host keeps it. */
  key: string;
  /** As the step's sentence names it: the "Save" button. */
  phrase: Phrase;
  find: StepFind;
  /** How it looks now, beside what was recorded. */
  now?: ElementLooks;
  /** What the find was to read of it, as it was then. */
  read?: ReadAnswer;
}

/** What a drag has taken, and where it was taken hold of. */
export interface HeldTarget extends Target, Omit<HoldArgs, 'heldMs'> {
  /** The button is not down yet. */
  toPress?: HoldArgs & { find: FindElementDescriptor };
  /** The browser drags it, and tells the page by events. */
  isHtml5?: boolean;
  /** In the page's window, where the button went down just now. */
  from?: Point;
}

/** The element has left the page since it was found; the page may have drawn it anew. */
export class TargetGone extends Error {}
