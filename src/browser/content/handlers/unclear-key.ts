import { safely } from './content-event-handler.ts';

/** A key of which only the page's answer tells whether it is a step. */
export class UnclearKey {
  private judge: (() => void) | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;

  /** How long the answer may take. */
  constructor(private readonly patienceMs: number) {}

  /** `judge` looks at what has become of the key, and records it if it is a step. */
  await(judge: () => void): void {
    clearTimeout(this.timer);
    this.judge = judge;
    this.timer = setTimeout(
      safely(() => this.settle()),
      this.patienceMs,
    );
  }

  /** The page has heard of the key by the next one, which may come before any timer runs. */
  settle(): void {
    const { judge } = this;
    this.judge = undefined;
    judge?.();
  }

  /** The key is no step. True if that was not clear yet. */
  drop(): boolean {
    const wasUnclear = this.judge !== undefined;
    this.judge = undefined;
    return wasUnclear;
  }
}
