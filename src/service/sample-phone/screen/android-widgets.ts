/*
 * Describes the elements of the page as Android widgets. `nameOf` chooses a class name from the
 * selectors, the text or the document of an element, and `describe` builds the attributes, among
 * them those that the Android locators look for. Sizes of the root are given in pixels of a
 * picture, not of the page.
 */
import { pixelRatio } from '../systems.ts';
import { ownText, type Widgets, widgetBy } from './widgets.ts';

/**
 * Narrow selectors stand before wider ones: a checkbox also matches `input`, and a button with a
 * picture also matches `button`.
 */
const rules = [
  ['input[type=checkbox]', 'android.widget.CheckBox'],
  ['input, textarea', 'android.widget.EditText'],
  ['iframe', 'android.webkit.WebView'],
  ['svg, img', 'android.widget.ImageView'],
  ['button:has(> svg):not(.launch)', 'android.widget.ImageButton'],
  ['button', 'android.widget.Button'],
  ['.list', 'androidx.recyclerview.widget.RecyclerView'],
  ['.scroll', 'android.widget.ScrollView'],
] as const;

/**
 * Elements inside a frame belong to another document, so a box without text is a `View` there and
 * a `ViewGroup` in the phone's own page.
 */
function nameOf(element: Element): string {
  const known = widgetBy(rules, element);
  if (known) return known;
  if (ownText(element)) return 'android.widget.TextView';
  return element.ownerDocument === document ? 'android.view.ViewGroup' : 'android.view.View';
}

export const androidWidgets: Widgets = {
  root: 'hierarchy',
  // A page of 360 by 760 gives rotation 0, one of 760 by 360 gives 1.
  rootAttributes: ({ width, height }) => ({
    rotation: width > height ? 1 : 0,
    width: Math.round(width * pixelRatio),
    height: Math.round(height * pixelRatio),
  }),
  screen: '#app',
  scale: pixelRatio,
  nameOf,
  // The cast holds for other elements too: a `div` has no `disabled`, so it counts as enabled. An
  // empty field gives its placeholder as text; a password of four characters gives four dots,
  // never the value.
  describe(element, widget, { left, top, right, bottom }, { index, packageName }) {
    const field = element as HTMLInputElement;
    const isField = element.matches('input:not([type=checkbox]), textarea');
    const isPassword = field.type === 'password';
    const isCheckable = field.type === 'checkbox';
    const isPressable = element.matches('button, a, [role=button], input, textarea');
    const shown = isField ? field.value || field.placeholder : ownText(element);
    return {
      index,
      package: packageName,
      class: widget,
      text: isPassword && field.value ? '•'.repeat(field.value.length) : shown,
      'content-desc': element.getAttribute('aria-label'),
      'resource-id': element.id && `${packageName}:id/${element.id}`,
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
      bounds: `[${left},${top}][${right},${bottom}]`,
      displayed: true,
    };
  },
};
