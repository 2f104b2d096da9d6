import { randomBytes } from 'node:crypto';
import { translate } from '../texts/translate.ts';

/** A log-in that this process began in the browser, until its answer comes back. */
export class PendingLogin {
  private pending: { codeVerifier: string; state: string } | undefined;

  /** Gives the text by which the answer is known again. */
  begin(codeVerifier: string): string {
    const state = randomBytes(16).toString('base64url');
    this.pending = { codeVerifier, state };
    return state;
  }

  /** Any page can send a link: only the answer to the log-in that was begun is taken, and only once. */
  end(state: string | undefined): string {
    const { pending } = this;
    if (!pending || (state !== undefined && state !== pending.state)) {
      throw new Error(translate('login:not.begun'));
    }
    this.pending = undefined;
    return pending.codeVerifier;
  }
}
