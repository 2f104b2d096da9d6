/** What is drawn there, by four bytes a point; nothing where the page may not read it either. */
export function pixelsOf(element: Element): Uint32Array | undefined {
  if (!(element instanceof HTMLCanvasElement) || !element.width || !element.height) return undefined;
  const { width, height } = element;
  // Read from a copy: the browser makes a canvas slow that is read from.
  const copy = new OffscreenCanvas(width, height).getContext('2d')!;
  try {
    copy.drawImage(element, 0, 0);
    return new Uint32Array(copy.getImageData(0, 0, width, height).data.buffer);
  } catch {
    return undefined;
  }
}

export const isSameDrawing = (one: Uint32Array, other: Uint32Array | undefined): boolean =>
  one.length === other?.length && one.every((point, at) => point === other[at]);
