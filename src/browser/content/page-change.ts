import { watchPage } from './components.ts';
import { isOwnElement } from './own-elements.ts';
import { addTimes, anyChange, pageRhythm } from './page-rhythm.ts';

/**
 * Whether the page changes from now on until the end, other than by what this script shows in it, and by what goes on
 * there whether somebody does something or not.
 */
export class PageChange {
  private readonly from = performance.now();
  private readonly times = new Map<Node, Map<string, number[]>>();
  private readonly observer = new MutationObserver(changes => this.note(changes));

  constructor() {
    watchPage(this.observer, anyChange);
  }

  end(): boolean {
    this.note(this.observer.takeRecords());
    this.observer.disconnect();
    const milliseconds = performance.now() - this.from;
    return [...this.times].some(([node, ways]) =>
      [...ways].some(([way, { length }]) => !pageRhythm.explains(node, way, length, milliseconds)),
    );
  }

  private note(changes: MutationRecord[]): void {
    const ofPage = changes.filter(({ target }) => !(target instanceof Element && isOwnElement(target)));
    addTimes(this.times, ofPage, performance.now());
  }
}
