import { parentElementOf } from './element-kinds.ts';
import { leaveOut, membersOf } from './members.ts';

/** As if the page did not have these elements. It hears nothing of that: a style hides them until it has been read. */
export function readWithout<Read>(elements: readonly Element[], read: () => Read): Read {
  if (!elements.length) return read();
  const roots = new Set(elements.map(each => membersOf(each).getRootNode() as Document | ShadowRoot));
  const scrolled = elements.flatMap(scrollersAround);
  const before = [...roots].map(root => ({ root, sheets: [...root.adoptedStyleSheets] }));
  for (const { root, sheets } of before) {
    const hiding = new CSSStyleSheet();
    const own = elements.filter(each => membersOf(each).getRootNode() === root);
    hiding.insertRule(`${own.map(placeInRoot).join()} { display: none !important }`);
    root.adoptedStyleSheets = [...sheets, hiding];
  }
  try {
    return leaveOut(elements, read);
  } finally {
    for (const { root, sheets } of before) root.adoptedStyleSheets = sheets;
    // A list that was shorter for the moment has moved to its new end.
    for (const [element, top] of scrolled) if (element.scrollTop !== top) element.scrollTop = top;
  }
}

function scrollersAround(element: Element): [element: Element, top: number][] {
  const found: [Element, number][] = [];
  for (let at = parentElementOf(element); at; at = parentElementOf(at)) {
    const { scrollTop } = membersOf(at);
    if (scrollTop) found.push([at, scrollTop]);
  }
  return found;
}

/** A selector for this element alone. */
function placeInRoot(element: Element): string {
  const steps: string[] = [];
  let at: Element | null = element;
  for (; at && at !== document.documentElement; at = parentElementOf(at)) {
    const { parentNode } = membersOf(at);
    steps.unshift(`:nth-child(${[...(parentNode as ParentNode).children].indexOf(at) + 1})`);
  }
  return [at ? ':root' : ':host', ...steps].join(' > ');
}
