import { membersOf } from '../../model/page/dom/index.ts';

/**
 * Knows which elements a page has put in since then, as the likeness of a card that follows the pointer, and how the others
 * looked.
 */
export class PageBefore {
  private readonly added = new WeakSet<Node>();
  private readonly moved = new WeakSet<Node>();
  /** Of those that have other ones now. */
  private readonly classes = new WeakMap<Node, string>();
  private readonly observer = new MutationObserver(changes => this.note(changes));

  constructor(element: Element) {
    const options = { childList: true, subtree: true, attributeFilter: ['class'], attributeOldValue: true };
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

  classOf(element: Element): string {
    this.note(this.observer.takeRecords());
    return this.classes.get(element) ?? membersOf(element).getAttribute('class') ?? '';
  }

  forget(): void {
    this.observer.disconnect();
  }

  /** Whoever moves an element takes it out first. */
  private note(changes: MutationRecord[]): void {
    for (const { type, target, oldValue, addedNodes, removedNodes } of changes) {
      if (type === 'attributes' && !this.classes.has(target)) this.classes.set(target, oldValue ?? '');
      for (const node of removedNodes) if (!this.added.has(node)) this.moved.add(node);
      for (const node of addedNodes) if (!this.moved.has(node)) this.added.add(node);
    }
  }
}
