interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** By the first rule that fits. */
const widgets: readonly [selector: string, widget: string][] = [
  ['input[type=checkbox]', 'android.widget.CheckBox'],
  ['input, textarea', 'android.widget.EditText'],
  ['iframe', 'android.webkit.WebView'],
  ['svg, img', 'android.widget.ImageView'],
  ['button:has(> svg):not(.launch)', 'android.widget.ImageButton'],
  ['button', 'android.widget.Button'],
  ['.list', 'androidx.recyclerview.widget.RecyclerView'],
  ['.scroll', 'android.widget.ScrollView'],
];

const ownText = (element: Element): string =>
  [...element.childNodes]
    .filter(({ nodeType }) => nodeType === Node.TEXT_NODE)
    .map(({ data }: any) => data.trim())
    .join(' ')
    .trim();

/** What the screen shows, as the automation server of an Android phone tells it; the nodes lead back to the elements. */
export class WidgetTree {
  readonly xml = document.implementation.createDocument(null, 'hierarchy');
  private readonly elements = new Map<Node, Element>();
  private readonly scale = devicePixelRatio;

  constructor(
    private readonly packageName: string,
    screen: Element,
  ) {
    const { documentElement: root } = this.xml;
    const size = { left: 0, top: 0, right: innerWidth, bottom: innerHeight };
    root.setAttribute('rotation', innerWidth > innerHeight ? '1' : '0');
    root.setAttribute('width', String(Math.round(innerWidth * this.scale)));
    root.setAttribute('height', String(Math.round(innerHeight * this.scale)));
    this.add(root, screen, size, { left: 0, top: 0 });
  }

  toString(): string {
    const text = new XMLSerializer().serializeToString(this.xml);
    return `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n${text}`;
  }

  find(xpath: string): Element[] {
    const result = this.xml.evaluate(xpath, this.xml, null, XPathResult.ORDERED_NODE_SNAPSHOT_TYPE);
    const nodes = Array.from({ length: result.snapshotLength }, (_, at) => result.snapshotItem(at)!);
    return nodes.flatMap(node => this.elements.get(node) ?? []);
  }

  /** Its widget now; none when it is not to be seen. */
  nodeOf(element: Element): Element | undefined {
    for (const [node, own] of this.elements) if (own === element) return node as Element;
    return undefined;
  }

  /** `clip` is what the containers leave of the screen, `frame` where the element's page begins. */
  private add(parent: Element, element: Element, clip: Box, frame: { left: number; top: number }): void {
    const page = element.ownerDocument.defaultView!;
    const style = page.getComputedStyle(element);
    const rectangle = element.getBoundingClientRect();
    const box = {
      left: Math.max(clip.left, rectangle.left + frame.left),
      top: Math.max(clip.top, rectangle.top + frame.top),
      right: Math.min(clip.right, rectangle.right + frame.left),
      bottom: Math.min(clip.bottom, rectangle.bottom + frame.top),
    };
    const isSeen = style.visibility === 'visible' && box.right - box.left >= 1 && box.bottom - box.top >= 1;
    if (!isSeen) return;

    const node = this.xml.createElement(widgetOf(element));
    this.describe(node, element, box, parent.childElementCount);
    this.elements.set(node, element);
    parent.append(node);

    if (element.localName === 'iframe') {
      const inner = (element as HTMLIFrameElement).contentDocument?.body;
      if (inner) this.add(node, inner, box, { left: rectangle.left, top: rectangle.top });
    } else if (element.localName !== 'svg') {
      for (const child of element.children) this.add(node, child, box, frame);
    }
  }

  private describe(node: Element, element: Element, box: Box, index: number): void {
    const field = element as HTMLInputElement;
    const isField = element.matches('input:not([type=checkbox]), textarea');
    const isPassword = field.type === 'password';
    const isCheckable = field.type === 'checkbox';
    const isPressable = element.matches('button, a, [role=button], input, textarea');
    const shown = isField ? field.value || field.placeholder : ownText(element);
    const [x1, y1, x2, y2] = [box.left, box.top, box.right, box.bottom].map(at =>
      Math.round(at * this.scale),
    );
    const attributes = {
      index,
      package: this.packageName,
      class: node.localName,
      text: isPassword && field.value ? '•'.repeat(field.value.length) : shown,
      'content-desc': element.getAttribute('aria-label'),
      'resource-id': element.id && `${this.packageName}:id/${element.id}`,
      hint: isField ? field.placeholder || null : null,
      checkable: isCheckable,
      checked: isCheckable && field.checked,
      clickable: isPressable,
      enabled: !field.disabled,
      focusable: isPressable,
      focused: element.ownerDocument.activeElement === element && element.localName !== 'body',
      'long-clickable': element.matches('.row[role=button], input, textarea'),
      password: isPassword,
      scrollable: element.matches('.scroll') && element.scrollHeight > element.clientHeight,
      selected: false,
      bounds: `[${x1},${y1}][${x2},${y2}]`,
      displayed: true,
    };
    for (const [name, value] of Object.entries(attributes)) {
      if (value !== null && value !== '') node.setAttribute(name, String(value));
      else if (name === 'text') node.setAttribute(name, '');
    }
  }
}

function widgetOf(element: Element): string {
  const rule = widgets.find(([selector]) => element.matches(selector));
  if (rule) return rule[1];
  if (ownText(element)) return 'android.widget.TextView';
  return element.ownerDocument === document ? 'android.view.ViewGroup' : 'android.view.View';
}
