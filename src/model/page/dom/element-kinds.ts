import { membersOf } from './members.ts';

export const xhtmlNamespace = 'http://www.w3.org/1999/xhtml';
const buttonLikeTypes = ['button', 'checkbox', 'file', 'radio', 'reset', 'submit'];
const pickerTypes = ['color', 'date', 'datetime-local', 'month', 'range', 'time', 'week'];

export const cells = 'td, th, [role=cell], [role=gridcell]';

/** Absent for what is no element. */
export function getTagNameFromElement(element: Element): string | undefined {
  return inLowerCase(membersOf(element).tagName);
}

/** Absent for a window. */
export function nodeNameOf(node: Node): string | undefined {
  return inLowerCase(membersOf(node).nodeName);
}

function inLowerCase(name: unknown): string | undefined {
  return typeof name === 'string' ? name.toLowerCase() : undefined;
}

let readParent: ((this: Node) => HTMLElement | null) | undefined;

/** Also of a form that has a field called "parentElement": climbing would go round in a circle for ever. */
export function parentElementOf(node: Node): HTMLElement | null {
  readParent ??= Object.getOwnPropertyDescriptor(Node.prototype, 'parentElement')!.get!;
  return readParent.call(node);
}

export function isNotDefaultNamespace(namespace: string | null | undefined): boolean {
  return Boolean(namespace) && namespace!.toLowerCase() !== xhtmlNamespace;
}

export function isHtmlElement(node: Node): node is HTMLElement {
  const { nodeType, namespaceURI } = membersOf(node as Element);
  return nodeType === Node.ELEMENT_NODE && namespaceURI === xhtmlNamespace;
}

export function isInputField(element: Element): element is HTMLInputElement | HTMLTextAreaElement {
  return isInput(element) || getTagNameFromElement(element) === 'textarea';
}

export function isTextField(element: Element): boolean {
  return isInputField(element) && !buttonLikeTypes.includes(element.type);
}

export function isFileInput(element: Element): boolean {
  return isInput(element) && element.type?.toLowerCase() === 'file';
}

/** Pages hide their file inputs behind elements of their own and still react to the files put into them. */
export const isExpectedToBeInvisible = isFileInput;

export function isSelect(element: Element): element is HTMLSelectElement {
  return getTagNameFromElement(element) === 'select';
}

export function isInput(element: Element): element is HTMLInputElement {
  return getTagNameFromElement(element) === 'input';
}

/** The browser has controls of its own for these values. */
export function isPicker(element: Element): boolean {
  return isInput(element) && pickerTypes.includes(element.type);
}

/** Everything around an editable element that is written in as one. */
export function editorAround(element: HTMLElement): HTMLElement {
  let editor = element;
  for (let parent = parentElementOf(element); parent; parent = parentElementOf(parent)) {
    if (!membersOf(parent).isContentEditable) break;
    editor = parent;
  }
  // A whole document can be an editor; its text is still that of the body.
  const { documentElement, body } = membersOf(element.ownerDocument);
  return editor === documentElement ? body : editor;
}

export function hasShadowRoot(element: Element): boolean {
  return Boolean(membersOf(element).shadowRoot);
}

export function isElementInShadowRoot(element: Element): boolean {
  return maybeGetRootNode(element)?.nodeName === '#document-fragment';
}

export function maybeGetRootNode(node: Node | null | undefined): Node | undefined {
  return node ? membersOf(node).getRootNode?.() : undefined;
}
