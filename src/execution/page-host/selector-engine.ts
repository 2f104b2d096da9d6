import type { SelectorEngine } from '../contract.ts';

/** Its text is sent to pages, too: it may use nothing but itself. */
export function selectorEngine(): SelectorEngine {
  const rootsBelow = (root: Document | ShadowRoot | Element): (Document | ShadowRoot | Element)[] => [
    root,
    ...[...root.querySelectorAll('*')].flatMap(({ shadowRoot }) =>
      shadowRoot ? rootsBelow(shadowRoot) : [],
    ),
  ];
  const byXpath = (text: string, root: Node): Element[] => {
    const found = document.evaluate(text, root, null, XPathResult.ORDERED_NODE_SNAPSHOT_TYPE, null);
    return Array.from({ length: found.snapshotLength }, (_, at) => found.snapshotItem(at) as Element);
  };
  return {
    parseSelector(text) {
      const [, prefix, rest] = /^(css|xpath)=(.*)$/s.exec(text.trim()) ?? [];
      const query = (rest ?? text).trim();
      const isXpath = prefix ? prefix === 'xpath' : /^\(*\.{0,2}\//.test(query);
      return { kind: isXpath ? 'xpath' : 'css', text: query };
    },
    querySelectorAll({ kind, text }, root) {
      // XPath knows no shadow roots, and browsers refuse to begin in one.
      if (kind === 'xpath') return byXpath(text, root);
      return rootsBelow(root).flatMap(each => [...each.querySelectorAll(text)]);
    },
  };
}
