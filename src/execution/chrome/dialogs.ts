import type { CDPSession } from 'puppeteer-core';
import { type Sessions, tell } from './sessions.ts';

interface OpenDialog {
  session: CDPSession;
  defaultPrompt: string;
}

/**
 * A dialog stops its page until somebody answers it. While a test runs nobody is there to do so, and its dialogs are
 * accepted; a person who trains one answers them in the browser's window.
 */
export class Dialogs {
  /** Who wants to know what the dialogs said that were accepted. */
  onAccepted: ((message: string) => void) | undefined;
  private readonly open = new Set<OpenDialog>();
  private acceptsAll = false;

  constructor(
    sessions: Sessions,
    private readonly nobodyWatches: boolean,
  ) {
    sessions.prepare(session => {
      let dialog: OpenDialog | undefined;
      session.on('Page.javascriptDialogOpening', ({ type, message, defaultPrompt = '' }) => {
        dialog = { session, defaultPrompt };
        this.open.add(dialog);
        if (this.acceptsAll || this.nobodyWatches) this.accept(dialog);
        if (this.acceptsAll && type !== 'beforeunload') this.onAccepted?.(message);
      });
      session.on('Page.javascriptDialogClosed', () => {
        if (dialog) this.open.delete(dialog);
      });
    });
  }

  /** Also accepts what is open already. */
  acceptAll(on: boolean): void {
    this.acceptsAll = on;
    if (on) for (const dialog of this.open) this.accept(dialog);
  }

  private accept({ session, defaultPrompt }: OpenDialog): void {
    tell(session, 'Page.handleJavaScriptDialog', { accept: true, promptText: defaultPrompt });
  }
}
