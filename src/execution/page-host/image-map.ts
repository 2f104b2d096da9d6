/** The picture that an area of an image map lies on: the area itself has no place in the page. */
export function pictureOf(element: Element): HTMLImageElement | undefined {
  const name = element.localName === 'area' && element.closest('map')?.name;
  return name ? [...document.images].find(({ useMap }) => useMap === `#${name}`) : undefined;
}

/** The boxes of an element in the window; for an area, the one around its coordinates. */
export function boxesOf(element: Element): DOMRect[] {
  const picture = pictureOf(element);
  if (!picture) return [...element.getClientRects()];
  const { left, top } = picture.getBoundingClientRect();
  const [[fromX, toX], [fromY, toY]] = extentOf(element as HTMLAreaElement, picture);
  const [x, y] = [left + picture.clientLeft + fromX, top + picture.clientTop + fromY];
  return [new DOMRect(x, y, toX - fromX, toY - fromY)];
}

type Range = [from: number, to: number];

function extentOf({ shape, coords }: HTMLAreaElement, picture: HTMLImageElement): [Range, Range] {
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
      const range = (remainder: number): Range => {
        const along = numbers.filter((_, at) => at % 2 === remainder);
        return [Math.min(...along), Math.max(...along)];
      };
      return [range(0), range(1)];
    }
  }
}
