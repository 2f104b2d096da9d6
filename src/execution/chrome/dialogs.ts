import type { CDPSession } from 'puppeteer-core';
import type { DialogAnswer } from '../contract.ts';
import { type Sessions, tell } from './sessions.ts';

interface OpenDialog {
  session: CDPSession;
  type: DialogAnswer['type'];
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
    tellOfAnswer: (answer: DialogAnswer) => void,
  ) {
    sessions.prepare(session => {
      let dialog: OpenDialog | undefined;
      session.on('Page.javascriptDialogOpening', ({ type, message, defaultPrompt = '' }) => {
        dialog = { session, type, defaultPrompt };
        this.open.add(dialog);
        if (this.acceptsAll || this.nobodyWatches) this.accept(dialog);
        if (this.acceptsAll && type !== 'beforeunload') this.onAccepted?.(message);
      });
      session.on('Page.javascriptDialogClosed', ({ result, userInput }) => {
        if (!dialog || !this.open.delete(dialog) || this.acceptsAll || this.nobodyWatches) return;
        const { type, defaultPrompt } = dialog;
        const isAsProposed = result && (type !== 'prompt' || userInput === defaultPrompt);
        tellOfAnswer({ type, isAsProposed });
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
