/** What is not there to whoever reads now, and all that shows the lack of it. */
let leftOut: readonly Node[] = [];
let holders: ReadonlySet<object> = new Set();
let classesBefore: ReadonlyMap<Element, string> = new Map();
let retold: ReadonlySet<object> = new Set();

/**
 * A node to read from, not to hand on. Forms answer with a field, and documents with a form or an image, that is called
 * like what is asked for, be it "id", "closest" or "parentElement"; what comes from here has the members of its class.
 */
export function membersOf<Read extends object>(node: Read): Read {
  if (holders.size && holders.has(node)) return new Proxy(node, membersWithoutLeftOut) as Read;
  const isShadowed = node instanceof HTMLFormElement || node instanceof Document;
  return isShadowed ? (new Proxy(node, membersOfClass) as Read) : node;
}

const membersOfClass: ProxyHandler<object> = {
  get(node, name) {
    const member: unknown = Reflect.get(Object.getPrototypeOf(node), name, node);
    return typeof member === 'function' ? member.bind(node) : member;
  },
};

export const isLeftOut = (node: Node): boolean =>
  leftOut.some(each => Node.prototype.contains.call(each, node));

function holdersOf(nodes: readonly Node[]): ReadonlySet<object> {
  const around = new Set<Node>();
  for (const node of nodes)
    for (let at = node.parentNode; at && !around.has(at); at = membersOf(at).parentNode) around.add(at);
  return around;
}

/** For as long as it reads, nodes have neither these in them nor their texts. */
export function leaveOut<Read>(nodes: readonly Node[], read: () => Read): Read {
  const before = [leftOut, holders] as const;
  [leftOut, holders] = [[...leftOut, ...nodes], new Set([...holders, ...holdersOf(nodes)])];
  try {
    return read();
  } finally {
    [leftOut, holders] = before;
  }
}

/** For as long as it reads, elements have the classes that they had before. */
export function readWithClasses<Read>(classes: ReadonlyMap<Element, string>, read: () => Read): Read {
  const before = [classesBefore, holders] as const;
  const all = new Map([...classesBefore, ...classes]);
  [classesBefore, holders] = [all, new Set([...holders, ...classes.keys()])];
  try {
    return read();
  } finally {
    [classesBefore, holders] = before;
  }
}

/** For as long as it reads, these texts say what they said before. The page hears nothing of that. */
export function readWithTexts<Read>(texts: ReadonlyMap<Text, string>, read: () => Read): Read {
  const before = [retold, holders] as const;
  const own = [...texts.keys()].filter(text => text.isConnected && !Object.hasOwn(text, 'data'));
  const around = holdersOf(own);
  [retold, holders] = [new Set([...retold, ...around]), new Set([...holders, ...around])];
  for (const text of own) Object.defineProperty(text, 'data', { value: texts.get(text), configurable: true });
  try {
    return read();
  } finally {
    for (const text of own) Reflect.deleteProperty(text, 'data');
    [retold, holders] = before;
  }
}

const classMembers: readonly unknown[] = ['attributes', 'className', 'classList', 'getAttribute'];

function readClassesBefore(element: Element, name: string | symbol, member: unknown): unknown {
  const before = document.createElement('i');
  before.className = classesBefore.get(element)!;
  if (name === 'classList') return before.classList;
  if (name === 'className') return typeof member === 'string' ? before.className : member;
  if (name === 'attributes')
    return Array.from(member as NamedNodeMap, each => (each.name === 'class' ? before.attributes[0]! : each));
  return (key: string) =>
    key === 'class' ? before.className : Element.prototype.getAttribute.call(element, key);
}

const membersWithoutLeftOut: ProxyHandler<object> = {
  get(node, name, receiver) {
    const member: unknown = membersOfClass.get!(node, name, receiver);
    if (classesBefore.has(node as Element) && classMembers.includes(name))
      return readClassesBefore(node as Element, name, member);
    const isRetold = retold.has(node);
    if (isRetold && name === 'innerText' && member !== undefined) return shownBefore(node as HTMLElement);
    if ((isRetold || leftOut.length) && name === 'textContent' && member !== null)
      return textWithoutLeftOut(node as Node);
    if (!leftOut.length) return member;
    if (name === 'children') return Array.from(member as HTMLCollection).filter(each => !isLeftOut(each));
    if (name !== 'querySelectorAll') return member;
    return (query: string) =>
      Array.from((member as ParentNode['querySelectorAll'])(query)).filter(each => !isLeftOut(each));
  },
};

function textWithoutLeftOut(node: Node): string {
  const texts = document.createTreeWalker(node, NodeFilter.SHOW_TEXT);
  let text = '';
  while (texts.nextNode()) if (!isLeftOut(texts.currentNode)) text += (texts.currentNode as Text).data;
  return text;
}

/** As a rendering would give it, but for the number of its spaces. */
function shownBefore(element: HTMLElement): string {
  // biome-ignore lint/performance/useDomNodeTextContent: hidden texts must stay out
  if (!retold.has(element)) return element.innerText;
  const parts = Array.from(element.childNodes, child => {
    if (child instanceof Text) return child.data;
    if (!(child instanceof HTMLElement)) return '';
    const { display } = getComputedStyle(child);
    if (display === 'none') return '';
    return display.startsWith('inline') ? shownBefore(child) : `\n${shownBefore(child)}\n`;
  });
  return parts.join('');
}
