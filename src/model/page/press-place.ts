/** Where in an element it is pressed, in hundredths of its width and height. Most are pressed in their middle. */
export interface PressPlace {
  x: number;
  y: number;
}

export const isInside = ({ x, y }: PressPlace): boolean => x >= 0 && x <= 100 && y >= 0 && y <= 100;

export const isSamePlace = (a: PressPlace | undefined, b: PressPlace | undefined): boolean =>
  a?.x === b?.x && a?.y === b?.y;

export interface WithPlace {
  place?: PressPlace;
}

/** From the record that a verb takes as its argument: `click({place: {x: 80, y: 50}})`. */
export function placeIn(argument: unknown): WithPlace {
  const { place } = (argument ?? {}) as { place?: Partial<PressPlace> };
  const isPlace = Number.isFinite(place?.x) && Number.isFinite(place?.y);
  return isPlace ? { place: { x: place!.x!, y: place!.y! } } : {};
}
