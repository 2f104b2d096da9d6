/**
 * Ends a step before its time, unless it has begun to act: a step that was called back runs again when the replay goes
 * on, and would then click or send a second time.
 */
export class Recall {
  private readonly controller = new AbortController();
  readonly signal = this.controller.signal;
  isActing = false;
  private pending: Error | undefined;

  /** Whether the step has ended with that. */
  callBack(reason: Error): boolean {
    if (this.isActing) this.pending = reason;
    else this.controller.abort(reason);
    return !this.isActing;
  }

  /** Throws once the step has been called back: nothing more may happen in the page then. */
  goOn(): void {
    this.signal.throwIfAborted();
  }

  /** Ends early when the step is called back. */
  pause(milliseconds: number): Promise<void> {
    const { signal } = this;
    return new Promise((resolve, reject) => {
      const stop = () => {
        clearTimeout(timer);
        reject(signal.reason);
      };
      const timer = setTimeout(() => {
        signal.removeEventListener('abort', stop);
        resolve();
      }, milliseconds);
      if (signal.aborted) stop();
      else signal.addEventListener('abort', stop, { once: true });
    });
  }

  /** What begins now is brought to its end. */
  beginToAct(): void {
    this.goOn();
    this.isActing = true;
  }

  /** Nothing has happened after all, or the next step of a flow follows: a wish to stop from before takes effect. */
  finishActing(): void {
    this.isActing = false;
    if (this.pending) this.controller.abort(this.pending);
    this.goOn();
  }

  /** The step is over, and whatever of it is still under way. */
  end(reason: Error): void {
    this.controller.abort(reason);
  }
}
