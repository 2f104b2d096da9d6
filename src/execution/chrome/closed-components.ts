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
}

/** For the page's own world, before any script of the page runs. */
export const closedComponentsSource = `(${openClosedComponents})();`;
