import { androidWidgets } from './android-widgets.ts';
import { iosWidgets } from './ios-widgets.ts';
import { type Attributes, type Box, isIos, type Widgets } from './widgets.ts';

/** What the screen shows, as the phone's automation server tells it; the nodes lead back to the elements. */
export class WidgetTree {
  private readonly widgets: Widgets = isIos ? iosWidgets : androidWidgets;
  readonly xml = document.implementation.createDocument(null, this.widgets.root);
  private readonly shown = new Map<Node, { element: Element; place: Box }>();

  constructor(private readonly packageName: string) {
    const { documentElement: root } = this.xml;
    const { rootAttributes, screen } = this.widgets;
    write(root, rootAttributes({ width: innerWidth, height: innerHeight }));
    const size = { left: 0, top: 0, right: innerWidth, bottom: innerHeight };
    this.add(root, document.querySelector(screen)!, size, { left: 0, top: 0 });
  }

  /** Without the attributes of these names. */
  toString(excluded: readonly string[] = []): string {
    for (const name of excluded.filter(Boolean)) {
      for (const node of this.xml.querySelectorAll(`[${name}]`)) node.removeAttribute(name);
    }
    const text = new XMLSerializer().serializeToString(this.xml);
    return `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n${text}`;
  }

  /** For people who look for a fault: a line for each element. */
  toDescription(): string {
    const lineOf = (node: Element, depth: number): string[] => {
      const { left = 0, top = 0, right = 0, bottom = 0 } = this.shown.get(node)?.place ?? {};
      const label = node.getAttribute('label');
      const place = `{{${left}, ${top}}, {${right - left}, ${bottom - top}}}`;
      const line = `${'  '.repeat(depth)}${node.localName}, ${place}${label ? `, label: '${label}'` : ''}`;
      return [line, ...[...node.children].flatMap(child => lineOf(child, depth + 1))];
    };
    return lineOf(this.xml.documentElement, 0).join('\n');
  }

  find(xpath: string): Element[] {
    const result = this.xml.evaluate(xpath, this.xml, null, XPathResult.ORDERED_NODE_SNAPSHOT_TYPE);
    const nodes = Array.from({ length: result.snapshotLength }, (_, at) => result.snapshotItem(at)!);
    return nodes.flatMap(node => this.shown.get(node)?.element ?? []);
  }

  /** Its widget now, and where that is in the system's own unit; none when it is not to be seen. */
  widgetOf(element: Element): { node: Element; place: Box } | undefined {
    for (const [node, shown] of this.shown) {
      if (shown.element === element) return { node: node as Element, place: shown.place };
    }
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

    const { scale, nameOf, describe } = this.widgets;
    const widget = nameOf(element);
    const node = this.xml.createElement(widget);
    const place = {
      left: Math.round(box.left * scale),
      top: Math.round(box.top * scale),
      right: Math.round(box.right * scale),
      bottom: Math.round(box.bottom * scale),
    };
    const at = { index: parent.childElementCount, packageName: this.packageName };
    write(node, describe(element, widget, place, at));
    this.shown.set(node, { element, place });
    parent.append(node);

    if (element.localName === 'iframe') {
      // The page of another site is told of by its own context only.
      const inner = (element as HTMLIFrameElement).contentDocument?.body;
      if (inner) this.add(node, inner, box, { left: rectangle.left, top: rectangle.top });
    } else if (element.localName !== 'svg') {
      // What the system shows of itself is no part of an app.
      for (const child of element.children) if (child.id !== 'status-bar') this.add(node, child, box, frame);
    }
  }
}

function write(node: Element, attributes: Attributes): void {
  for (const [name, value] of Object.entries(attributes)) {
    if ((value !== null && value !== '') || name === 'text') node.setAttribute(name, String(value ?? ''));
  }
}
