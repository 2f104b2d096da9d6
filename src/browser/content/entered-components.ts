/**
 * Some events never leave the component in which they happen: a change, or the way of the pointer and of the keyboard from
 * one of its elements to another. Whoever does something in a component comes there first.
 */
export class EnteredComponents {
  private ending = new AbortController();
  private entered = new WeakSet<EventTarget>();

  constructor(private readonly listenIn: (root: ShadowRoot) => void) {}

  register(): void {
    this.ending = new AbortController();
    this.entered = new WeakSet();
    this.awaitEntry(window);
  }

  unregister(): void {
    this.ending.abort();
  }

  private awaitEntry(place: Window | ShadowRoot): void {
    const options = { capture: true, signal: this.ending.signal };
    for (const type of ['pointerover', 'focusin']) place.addEventListener(type, this.enter, options);
  }

  private readonly enter = (event: Event): void => {
    for (const node of event.composedPath()) {
      if (!(node instanceof ShadowRoot) || this.entered.has(node)) continue;
      this.entered.add(node);
      this.awaitEntry(node);
      this.listenIn(node);
    }
  };
}
