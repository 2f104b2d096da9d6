/*
 * Names and describes elements of the page as iOS widgets, for the tree that WidgetTree builds.
 * For each element that can be seen, the tree asks nameOf for a type and hands that to describe,
 * which reads the attributes from the element's present state.
 */
import { ownText, type Widgets, widgetBy } from './widgets.ts';

/**
 * The first match wins, so narrow selectors stand before wide ones: after 'input', a password
 * field would be a TextField.
 */
const rules = [
  ['body', 'Application'],
  ['#app', 'Window'],
  ['#keyboard', 'Keyboard'],
  ['#keyboard span', 'Key'],
  ['input[type=checkbox]', 'Switch'],
  ['input[type=password]', 'SecureTextField'],
  ['input.search', 'SearchField'],
  ['input', 'TextField'],
  ['textarea', 'TextView'],
  ['iframe', 'WebView'],
  ['svg, img', 'Image'],
  ['button', 'Button'],
  ['a', 'Link'],
  ['.list', 'Table'],
  ['.row', 'Cell'],
  ['.scroll', 'ScrollView'],
  ['header', 'NavigationBar'],
] as const;

/** Their identifiers are the page's own. */
const unnamed = '#app, #keyboard';

const prefix = 'XCUIElementType';

export const iosWidgets: Widgets = {
  root: 'AppiumAUT',
  rootAttributes: () => ({}),
  screen: 'body',
  scale: 1,
  // WidgetTree takes nameOf and describe off this object before it calls them, so neither may use
  // "this".
  nameOf(element) {
    // The page inside an app is a part of the same tree.
    const rule =
      element.localName === 'body' && element.ownerDocument !== document
        ? undefined
        : widgetBy(rules, element);
    return prefix + (rule ?? (ownText(element) ? 'StaticText' : 'Other'));
  },
  describe(element, widget, { left, top, right, bottom }, { index }) {
    const field = element as HTMLInputElement;
    const isField = element.matches('input:not([type=checkbox]), textarea');
    const isSwitch = field.type === 'checkbox';
    // A password of three characters is told as three dots.
    const typed = field.type === 'password' ? '•'.repeat(field.value.length) : field.value;
    const label = element.getAttribute('aria-label') ?? (ownText(element) || null);
    // Null and empty values are dropped when the node is written, but 0 and false stay, so a
    // switch that is off still has its value.
    return {
      type: widget,
      // An identifier that the app gives takes the place of what people read.
      name: element.matches(unnamed) ? null : element.id || label,
      label,
      value: isField ? typed || field.placeholder : isSwitch ? Number(field.checked) : null,
      placeholderValue: isField ? field.placeholder : null,
      enabled: !field.disabled,
      visible: true,
      accessible: Boolean(label) || isField || isSwitch,
      x: left,
      y: top,
      width: right - left,
      height: bottom - top,
      index,
    };
  },
};
