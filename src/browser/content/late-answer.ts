import { bringsUp, watchComingUp } from '../../model/page/dom/index.ts';
import { textOf } from './field-content.ts';

/** What a page shows by then comes with the letter: each replay leaves it that time. */
const atOnceMs = 50;
const choosingKeys = ['ArrowDown', 'ArrowUp', 'Enter', 'Tab'];

/**
 * Pages let somebody write in peace before they show what may be meant, in a list below the field or at the caret; and they
 * take a tag or a message out of its field. Whoever chooses from the list, or writes the next, has waited for that.
 */
class LateAnswer {
  private writtenAt = 0;
  private isThere = false;
  /** Holds what somebody has written, unless the page has taken it. */
  private filled: HTMLElement | undefined;
  private readonly observer = new MutationObserver(changes => this.note(changes));

  hear({ key, altKey, ctrlKey, metaKey }: KeyboardEvent): void {
    if (choosingKeys.includes(key)) this.note(this.observer.takeRecords());
    else this.isThere = false;
    if ([...key].length > 1 || altKey || ctrlKey || metaKey) return;
    this.writtenAt = performance.now();
    watchComingUp(this.observer);
  }

  /** What a replay has to know of the key. */
  before(key: string): { isAnswered?: true } {
    return this.isThere && choosingKeys.includes(key) ? { isAnswered: true } : {};
  }

  hearText(field: HTMLElement): void {
    this.filled = textOf(field) ? field : undefined;
  }

  /** The same of a text that is begun in this field, or written on. */
  beforeText(field: HTMLElement): { isAnswered?: boolean } {
    if (textOf(field)) return {};
    const { filled } = this;
    return { isAnswered: filled !== undefined && (filled === field || !filled.isConnected) };
  }

  forget(): void {
    this.observer.disconnect();
    this.isThere = false;
    this.filled = undefined;
  }

  private note(changes: MutationRecord[]): void {
    if (this.isThere || performance.now() - this.writtenAt < atOnceMs || !bringsUp(changes)) return;
    this.isThere = true;
    this.observer.disconnect();
  }
}

export const lateAnswer = new LateAnswer();
