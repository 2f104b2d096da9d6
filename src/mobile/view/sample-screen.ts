/*
 * Describes one made-up app screen and gives it out in two forms, as a page source map and as a
 * PNG. Both are built from the same list of widgets, so an element's box lies exactly over its
 * drawing. A change to a place or text in the list therefore shows up in both, and the page tests
 * rely on several of these values.
 */
import type { PageSourceElement, PageSourceElementsMap } from '../shared/page-source.ts';

/**
 * The root group and the canvas both take this size, so page source coordinates are pixels of the
 * picture.
 */
const size = { width: 824, height: 1742 };

type Place = [x: number, y: number, width: number, height: number];

/** A screen of a small app, as its page source has it: the widget, its place and its text. */
const widgets: readonly [widget: string, place: Place, text?: string][] = [
  ['android.view.ViewGroup', [0, 0, size.width, size.height]],
  ['android.widget.TextView', [44, 110, 260, 80], 'Invoices'],
  ['android.widget.EditText', [44, 214, 736, 104], 'Search'],
  ['androidx.recyclerview.widget.RecyclerView', [0, 340, size.width, 1180]],
  ...['Blue Bicycle Club', 'Harbour Bakery', 'Linden School', 'North Garden', 'Old Mill Theatre'].flatMap(
    (name, at): [string, Place, string?][] => {
      // Rows are 148 high and 160 apart, which leaves a gap of 12. The second, at 1, starts at 352
      // + 160 = 512, and its name at 532.
      const top = 352 + at * 160;
      return [
        ['android.view.ViewGroup', [32, top, 760, 148]],
        ['android.widget.TextView', [44, top + 20, 420, 50], name],
        ['android.widget.TextView', [44, top + 78, 360, 44], 'Paid on 28 December'],
      ];
    },
  ),
  ['android.widget.Button', [408, 1548, 372, 122], 'New invoice'],
];

/**
 * Keys and xpaths use the place in the list, which keeps them distinct even for widgets of the
 * same class and text. Bounds are two corners, not a size: the search field at 44, 214 with 736 by
 * 104 becomes [44,214][780,318].
 */
export const samplePageSource: PageSourceElementsMap = Object.fromEntries(
  widgets.map(([widget, [x, y, width, height], text = ''], at): [string, PageSourceElement] => [
    String(at),
    {
      type: widget,
      class: widget,
      text,
      xpath: `/hierarchy/${widget}${at ? `/${widget}[${at}]` : ''}`,
      ...{ x, y, width, height },
      bounds: `[${x},${y}][${x + width},${y + height}]`,
      vornMetadata: { childrenIds: [] },
    },
  ]),
);

/** The same screen as the device would send it. */
export function drawSampleScreen(): string {
  const canvas = Object.assign(document.createElement('canvas'), size);
  const pen = canvas.getContext('2d')!;
  pen.fillStyle = '#f4f6f5';
  pen.fillRect(0, 0, size.width, size.height);
  // Drawn in list order, so a later widget lies on top of an earlier one.
  for (const [widget, [x, y, width, height], text = ''] of widgets) {
    const isButton = widget.endsWith('Button');
    // Only the button and the text field get a filled shape, with fully rounded ends; of the
    // others just the text is drawn.
    if (isButton || widget.endsWith('EditText')) {
      pen.fillStyle = isButton ? '#1f6b4a' : '#e3e9e5';
      pen.beginPath();
      pen.roundRect(x, y, width, height, height / 2);
      pen.fill();
    }
    pen.fillStyle = isButton ? '#ffffff' : '#17211c';
    pen.font = `${text === 'Invoices' ? 700 : 500} ${text === 'Invoices' ? 58 : 35}px sans-serif`;
    // The y of fillText is the baseline, hence the 13 below the middle. The button's label lands
    // at x 408 + 80 = 488, y 1548 + 61 + 13 = 1622.
    pen.fillText(text, x + (isButton ? 80 : widget.endsWith('EditText') ? 40 : 0), y + height / 2 + 13);
  }
  // A data URL has a prefix up to the comma; the screenshot message carries only the base64 after
  // it.
  return canvas.toDataURL('image/png').split(',')[1]!;
}
