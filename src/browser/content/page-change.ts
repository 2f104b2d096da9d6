import { isOwnElement } from './own-elements.ts';

/** Whether the page changes from now on until the end, other than by what this script shows in it. */
export class PageChange {
  private hasChanged = false;
  private readonly observer = new MutationObserver(changes => this.note(changes));

  constructor() {
    this.observer.observe(document, {
      attributes: true,
      characterData: true,
      childList: true,
      subtree: true,
    });
  }

  end(): boolean {
    this.note(this.observer.takeRecords());
    this.observer.disconnect();
    return this.hasChanged;
  }

  private note(changes: MutationRecord[]): void {
    this.hasChanged ||= changes.some(({ target }) => !(target instanceof Element && isOwnElement(target)));
  }
}
