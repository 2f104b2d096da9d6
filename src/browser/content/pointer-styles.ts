import { membersOf } from '../../model/page/dom/index.ts';
import { around } from './components.ts';

type Root = Document | ShadowRoot;

/** A rule by which something shows only where the pointer is, as the buttons of a row. */
interface ShowingRule {
  selector: string;
  style: CSSStyleDeclaration;
}

const shown: Readonly<Record<string, (value: string) => boolean>> = {
  display: value => value !== '' && value !== 'none',
  visibility: value => value === 'visible',
};

/** Rows, cards and entries have fewer. */
const mostParts = 300;

const known = new WeakMap<CSSStyleSheet, { count: number; rules: ShowingRule[] }>();

/** Frameworks add rules as they go along: only those are read. */
function showingRulesOf(sheet: CSSStyleSheet): ShowingRule[] {
  let all: CSSRuleList;
  try {
    all = sheet.cssRules;
  } catch {
    // The browser keeps sheets of other servers to itself.
    return [];
  }
  let read = known.get(sheet);
  if (!read || read.count > all.length) read = { count: 0, rules: [] };
  known.set(sheet, read);
  for (; read.count < all.length; read.count++) collect(all[read.count]!, '', read.rules);
  return read.rules;
}

function collect(rule: CSSRule, outer: string, found: ShowingRule[]): void {
  const { style, cssRules, selectorText } = rule as Partial<CSSStyleRule>;
  const shows =
    style && Object.entries(shown).some(([name, isShown]) => isShown(style.getPropertyValue(name)));
  if (!shows && !cssRules?.length) return;
  const own = selectorText ?? outer;
  const selector = outer && selectorText ? own.replace(/(?<!\\)&/g, () => `:is(${outer})`) : own;
  if (shows && /(?<!\\):hover/.test(selector)) found.push({ selector, style });
  for (const inner of cssRules ?? []) collect(inner, selector, found);
}

/** Reads the page as its styles show it while the pointer is elsewhere, but for what the element itself lies in. */
export function readWithoutHover<Read>(element: Element, read: () => Read): Read {
  const undone: [style: CSSStyleDeclaration, name: string, value: string, priority: string][] = [];
  for (const { style } of rulesFor(element)) {
    for (const [name, isShown] of Object.entries(shown)) {
      const value = style.getPropertyValue(name);
      if (!isShown(value)) continue;
      undone.push([style, name, value, style.getPropertyPriority(name)]);
      style.removeProperty(name);
    }
  }
  try {
    return read();
  } finally {
    for (const [style, ...property] of undone) style.setProperty(...property);
  }
}

function rulesFor(element: Element): ShowingRule[] {
  const scopes = new Map<Root, Element>();
  // What has left the page has no styles.
  if (!membersOf(element).isConnected) return [];
  for (const part of around(element)) {
    if (membersOf(part).getElementsByTagName('*').length > mostParts) break;
    scopes.set(membersOf(part).getRootNode() as Root, part);
  }
  return [...scopes].flatMap(([root, scope]) => {
    const rules = [...root.styleSheets, ...root.adoptedStyleSheets].flatMap(showingRulesOf);
    const showing = (selector: string) => [...membersOf(scope).querySelectorAll(selector)];
    if (!rules.length || !showing(rules.map(({ selector }) => selector).join()).length) return [];
    return rules.filter(({ selector }) => {
      const parts = showing(selector);
      return parts.length && !parts.some(part => membersOf(part).contains(element));
    });
  });
}
