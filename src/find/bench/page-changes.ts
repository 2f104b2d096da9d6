/** What becomes of a page between its recording and its replay, as developers change pages. */

/** Changes the page; gives the element as it is then, null when it has gone, nothing where this cannot happen. */
type PageChange = (element: Element, random: () => number) => Element | null | undefined;

const words = ['Zebra', 'Quartz', 'Lantern', 'Meadow', 'Cobalt', 'Harbour'];
const nameAttributes = ['aria-label', 'title', 'placeholder', 'alt'];
const captioned = 'input[type=submit], input[type=button], input[type=reset]';

const wordOf = (random: () => number) => words[Math.floor(random() * words.length)]!;
const codeOf = (random: () => number) => `x${Math.floor(random() * 1e6).toString(36)}`;
const isCode = (attribute: string) => ['id', 'name'].includes(attribute) || attribute.startsWith('data-');

function textNodesIn(element: Element): Text[] {
  const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const nodes: Text[] = [];
  while (walker.nextNode()) nodes.push(walker.currentNode as Text);
  return nodes.filter(({ data }) => data.trim());
}

const labelOf = (element: Element) => (element as HTMLInputElement).labels?.[0];

/** Wherever its name stands. False for an element without any. */
function rename(element: Element, toName: (name: string) => string): boolean {
  const isField = element.matches('input, select, textarea');
  const label = labelOf(element);
  const [text] = textNodesIn(isField ? (label ?? document.createElement('i')) : element);
  if (text) text.data = toName(text.data.trim());
  const attributes = element.matches(captioned) ? [...nameAttributes, 'value'] : nameAttributes;
  const named = attributes.filter(name => element.getAttribute(name)?.trim());
  for (const name of named) element.setAttribute(name, toName(element.getAttribute(name)!));
  return Boolean(text) || named.length > 0;
}

function setId(element: Element, id: string): void {
  const labels = document.querySelectorAll(`label[for="${CSS.escape(element.id)}"]`);
  for (const label of labels) label.setAttribute('for', id);
  element.id = id;
}

/** The entry of a list, or the row of a table, that the element lies in. */
function rowOf(element: Element): Element | undefined {
  const isRow = (each: Element) => {
    const { localName, className, parentElement } = each;
    const siblings = [...(parentElement?.children ?? [])];
    return (
      siblings.filter(other => other.localName === localName && other.className === className).length > 2
    );
  };
  let row: Element | null = element;
  while (row && row !== document.body && !isRow(row)) row = row.parentElement;
  return row && row !== document.body ? row : undefined;
}

function setTag(element: Element, tag: string): Element {
  const other = document.createElement(tag);
  for (const { name, value } of element.attributes) if (name !== 'href') other.setAttribute(name, value);
  if (tag === 'a') other.setAttribute('href', '#');
  other.append(...element.childNodes);
  element.replaceWith(other);
  return other;
}

const newIds: PageChange = (element, random) => {
  for (const each of document.querySelectorAll('[id]')) setId(each, codeOf(random));
  return element;
};

const newClasses: PageChange = (element, random) => {
  for (let each = element; each !== document.body; each = each.parentElement!) {
    each.setAttribute('class', codeOf(random));
  }
  return element;
};

const banner: PageChange = element => {
  document.body.insertAdjacentHTML(
    'afterbegin',
    '<div style="height: 180px"><a href="/news">News of today</a> <button>Close</button></div>',
  );
  return element;
};

const wrapped: PageChange = element => {
  const [box, main] = [document.createElement('div'), document.createElement('main')];
  element.replaceWith(box);
  box.append(element);
  main.append(...document.body.childNodes);
  document.body.append(main);
  return element;
};

export const pageChanges: Record<string, PageChange> = {
  'nothing has changed': element => element,
  'new ids': newIds,
  'new classes': newClasses,
  'a word more': element => (rename(element, name => `${name} now`) ? element : undefined),
  'capitals and dots': element => (rename(element, name => `${name.toUpperCase()}…`) ? element : undefined),
  'boxes around it': wrapped,
  'its list in another order': element => {
    const list = rowOf(element)?.parentElement;
    const rows = [...(list?.children ?? [])];
    // Nobody could tell which of two equal rows was meant.
    const texts = new Set(rows.map(({ textContent }) => textContent));
    if (!list || texts.size < rows.length) return undefined;
    list.append(...rows.reverse());
    return element;
  },
  'a row on top': (element, random) => {
    const row = rowOf(element);
    if (!row) return undefined;
    const other = row.cloneNode(true) as Element;
    for (const each of [other, ...other.querySelectorAll('*')]) {
      const codes = each.getAttributeNames().filter(name => isCode(name) || name === 'href');
      for (const name of codes) each.setAttribute(name, codeOf(random));
    }
    const [text] = textNodesIn(other);
    if (!text) return undefined;
    text.data = wordOf(random);
    row.parentElement!.prepend(other);
    return element;
  },
  'a link for a button': element => {
    if (element.matches('button')) return setTag(element, 'a');
    return element.matches('a') && !element.querySelector('a, button')
      ? setTag(element, 'button')
      : undefined;
  },
  'no ids and names': (element, random) => {
    const codes = element.getAttributeNames().filter(isCode);
    if (labelOf(element)) setId(element, codeOf(random));
    for (const name of codes) if (name !== 'id' || !labelOf(element)) element.removeAttribute(name);
    return codes.length ? element : undefined;
  },
  'another before it': (element, random) => {
    if (element.closest('label')) return undefined;
    const other = element.cloneNode(true) as Element;
    for (const name of other.getAttributeNames().filter(isCode)) other.setAttribute(name, codeOf(random));
    if (!rename(other, () => wordOf(random))) return undefined;
    element.before(other);
    return element;
  },
  'a new release': (element, random) => {
    for (const change of [newIds, newClasses, wrapped, banner]) change(element, random);
    return element;
  },
  'gone: removed': element => {
    element.remove();
    return null;
  },
  'gone: with its row': element => {
    const row = rowOf(element);
    if (!row || row === element) return undefined;
    row.remove();
    return null;
  },
  'gone: another in its place': (element, random) => {
    if (!rename(element, () => wordOf(random))) return undefined;
    const codes = element
      .getAttributeNames()
      .filter(name => isCode(name) || ['href', 'value'].includes(name));
    for (const name of codes) element.setAttribute(name, codeOf(random));
    return null;
  },
};
