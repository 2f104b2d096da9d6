/** The picture that an area of an image map lies on: the area itself has no place in the page. */
export function pictureOf(element: Element): HTMLImageElement | undefined {
  const name = element.localName === 'area' && element.closest('map')?.name;
  return name ? [...document.images].find(({ useMap }) => useMap === `#${name}`) : undefined;
}

/** What a canvas holds is never drawn: it tells readers, and the keyboard, of what the canvas shows. */
export const canvasAround = (element: Element): Element | null =>
  element.parentElement?.closest('canvas') ?? null;

/** Many links around cards have no box of their own: people see and press what they hold. */
export const hasOnlyContent = (element: Element): boolean => getComputedStyle(element).display === 'contents';

/** A sign that is only a drawing and floats has no size of its own: people press the place that is kept for it. */
function placeKeptFor(element: Element): Element {
  const { width, height } = element.getBoundingClientRect();
  const isDrawing = !width && !height && !element.hasChildNodes();
  const isDrawn = () =>
    ['::before', '::after'].some(part => drawn.test(getComputedStyle(element, part).content));
  return isDrawing && element.parentElement && isDrawn() ? element.parentElement : element;
}

const drawn = /^(?!none|normal)./;

function contentOf(element: Element): Range {
  const range = document.createRange();
  range.selectNodeContents(element);
  return range;
}

/** What the page has to be scrolled to for the element to be seen. */
export function shownBy(element: Element): Element {
  const held = hasOnlyContent(element) ? (element.firstElementChild ?? element.parentElement) : undefined;
  return pictureOf(element) ?? held ?? element;
}

/** The box around all of an element. */
export function boxAround(element: Element): DOMRect {
  if (pictureOf(element)) return boxesOf(element)[0]!;
  return (hasOnlyContent(element) ? contentOf(element) : placeKeptFor(element)).getBoundingClientRect();
}

/** The boxes of an element in the window; for an area, the one around its coordinates. */
export function boxesOf(element: Element): DOMRect[] {
  const picture = pictureOf(element);
  if (!picture)
    return [...(hasOnlyContent(element) ? contentOf(element) : placeKeptFor(element)).getClientRects()];
  const { left, top } = picture.getBoundingClientRect();
  const [[fromX, toX], [fromY, toY]] = extentOf(element as HTMLAreaElement, picture);
  const [x, y] = [left + picture.clientLeft + fromX, top + picture.clientTop + fromY];
  return [new DOMRect(x, y, toX - fromX, toY - fromY)];
}

type Extent = [from: number, to: number];

function extentOf({ shape, coords }: HTMLAreaElement, picture: HTMLImageElement): [Extent, Extent] {
  const numbers = coords.split(/[\s,;]+/).map(Number);
  const [x = 0, y = 0, radius = 0] = numbers;
  switch (shape.toLowerCase()) {
    case 'default':
      return [
        [0, picture.clientWidth],
        [0, picture.clientHeight],
      ];
    case 'circle':
      return [
        [x - radius, x + radius],
        [y - radius, y + radius],
      ];
    default: {
      const range = (remainder: number): Extent => {
        const along = numbers.filter((_, at) => at % 2 === remainder);
        return [Math.min(...along), Math.max(...along)];
      };
      return [range(0), range(1)];
    }
  }
}
