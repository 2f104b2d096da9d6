/**
 * Nobody outside could see what is done in a closed component, and no step could find anything there. It is open to us; to
 * the page it is closed as before.
 */
function openClosedComponents(): void {
  const { prototype } = Element;
  const closed = new WeakSet<Element>();
  const attach = prototype.attachShadow;
  const { get: readRoot, ...shadowRoot } = Object.getOwnPropertyDescriptor(prototype, 'shadowRoot')!;
  prototype.attachShadow = function (this: Element, options) {
    const root = attach.call(this, options?.mode === 'closed' ? { ...options, mode: 'open' } : options);
    if (options?.mode === 'closed') closed.add(this);
    return root;
  };
  Object.defineProperty(prototype, 'shadowRoot', {
    ...shadowRoot,
    get(this: Element) {
      return closed.has(this) ? null : readRoot!.call(this);
    },
  });

  /** Of the closed components that the node lies in. */
  const hostsAround = (node: EventTarget | null): Element[] => {
    const hosts: Element[] = [];
    let at = node instanceof Node ? node.getRootNode() : node;
    for (; at instanceof ShadowRoot; at = at.host.getRootNode()) if (closed.has(at.host)) hosts.push(at.host);
    return hosts;
  };
  const readPath = Event.prototype.composedPath;
  Event.prototype.composedPath = function (this: Event) {
    const listening = hostsAround(this.currentTarget);
    return readPath.call(this).filter(node => hostsAround(node).every(host => listening.includes(host)));
  };
}

/** For the page's own world, before any script of the page runs. */
export const closedComponentsSource = `(${openClosedComponents})();`;
