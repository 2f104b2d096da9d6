import type { ChromeFrame } from '../chrome/chrome-frame.ts';
import type { SingleStepOptions } from '../contract.ts';
import type { Patience } from '../patience.ts';
import type { Session } from '../session.ts';

/** What looking for an element needs of the step that runs. */
export interface Search {
  readonly session: Session;
  readonly options: SingleStepOptions;
  /** Aborted once the user has stopped the step. */
  readonly signal: AbortSignal;
  readonly patience: Patience;
  /** In which is looked. */
  readonly frame: ChromeFrame;
  /** Throws once the user has stopped the step. */
  goOn(): void;
  pause(milliseconds: number): Promise<void>;
}
