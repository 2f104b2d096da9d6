import { membersOf } from '../../model/page/dom/index.ts';

/** Knows which elements a page has put in since then, as the likeness of a card that follows the pointer. */
export class PageBefore {
  private readonly added = new WeakSet<Node>();
  private readonly moved = new WeakSet<Node>();
  private readonly observer = new MutationObserver(changes => this.note(changes));

  constructor(element: Element) {
    const options = { childList: true, subtree: true };
    this.observer.observe(document, options);
    for (
      let root = membersOf(element).getRootNode();
      root instanceof ShadowRoot;
      root = root.host.getRootNode()
    ) {
      this.observer.observe(root, options);
    }
  }

  has(element: Element): boolean {
    this.note(this.observer.takeRecords());
    for (let at: Node | null = element; at; at = membersOf(at).parentNode)
      if (this.added.has(at)) return false;
    return true;
  }

  forget(): void {
    this.observer.disconnect();
  }

  /** Whoever moves an element takes it out first. */
  private note(changes: MutationRecord[]): void {
    for (const { addedNodes, removedNodes } of changes) {
      for (const node of removedNodes) if (!this.added.has(node)) this.moved.add(node);
      for (const node of addedNodes) if (!this.moved.has(node)) this.added.add(node);
    }
  }
}
