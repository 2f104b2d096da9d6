/**
 * Finds where a character of an input or textarea stands on the screen, which the DOM does not
 * tell directly. The text up to that position is laid out in a hidden element with the same text
 * styles, and a marker at its end is measured. The result becomes an anchor object with the
 * `getBoundingClientRect` that a popper asks for.
 */
type Field = HTMLInputElement | HTMLTextAreaElement;

/** Everything that decides where a character of the field stands. */
const copied = [
  'boxSizing',
  'width',
  'borderTopWidth',
  'borderRightWidth',
  'borderBottomWidth',
  'borderLeftWidth',
  'paddingTop',
  'paddingRight',
  'paddingBottom',
  'paddingLeft',
  'fontStyle',
  'fontVariant',
  'fontWeight',
  'fontStretch',
  'fontSize',
  'fontFamily',
  'lineHeight',
  'letterSpacing',
  'wordSpacing',
  'textAlign',
  'textIndent',
  'textTransform',
  'tabSize',
] as const;

/** Where the character at `position` stands inside the field. */
function measureCaret(field: Field, position: number): { top: number; left: number; height: number } {
  const style = getComputedStyle(field);
  const twin = document.createElement('div');
  for (const name of copied) twin.style[name] = style[name];
  // Absolute positioning keeps the twin out of the page's layout and makes it the element from
  // which the marker's offsets are counted. A textarea wraps its lines, an input keeps to one.
  Object.assign(twin.style, {
    position: 'absolute',
    visibility: 'hidden',
    borderStyle: 'solid',
    overflowWrap: 'break-word',
    whiteSpace: field instanceof HTMLTextAreaElement ? 'pre-wrap' : 'pre',
  });
  const caret = document.createElement('span');
  caret.textContent = '\u200b';
  twin.append(field.value.slice(0, position), caret);
  document.body.append(twin);
  // Has to be read while the twin is in the document; a detached element reports zero offsets.
  const { offsetTop: top, offsetLeft: left } = caret;
  twin.remove();
  // A line height of `normal` parses to NaN, so the font size decides: 16px gives 19.2.
  return {
    top,
    left,
    height: Number.parseFloat(style.lineHeight) || Number.parseFloat(style.fontSize) * 1.2,
  };
}

/** Holds a list at the caret: one pixel wide and one line high. */
export function createCaretAnchor(field: Field, position: number): { getBoundingClientRect(): DOMRect } {
  const { top, left, height } = measureCaret(field, position);
  return {
    // The field's box and scroll offsets are read on each call, so the anchor follows scrolling,
    // while the caret's place in the text stays as first measured. A box at 100 with the caret at
    // 40 and 10 scrolled away gives a left of 130.
    getBoundingClientRect: () => {
      const box = field.getBoundingClientRect();
      return new DOMRect(box.left + left - field.scrollLeft, box.top + top - field.scrollTop, 1, height);
    },
  };
}
