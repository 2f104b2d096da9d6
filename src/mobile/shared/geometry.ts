import type { ScreenPoint } from '../../model/steps/script/index.ts';
import type { PageSourceElement } from './page-source.ts';
import type { Size } from './state.ts';

/** Of the screenshot that is shown while the person points at it. */
interface TrainingImageInfo {
  /** Its own size in pixels. */
  height: number;
  width: number;
  renderedScaleFactor: number;
}

/** Where the person has pressed on the mirrored screen. */
export interface MobileClickPoint extends ScreenPoint {
  /** In pixels of the image as shown, from its top left corner. */
  x: number;
  y: number;
  /** Milliseconds since the epoch. */
  timestamp: number;
  trainingImageInfo: TrainingImageInfo;
}

/** In pixels of the mirrored image. */
export interface ElementScreenBox extends Size {
  top: number;
  left: number;
  /** Deeper elements lie above those around them. */
  xPathDepth: number;
}

interface SelectBoxInfo extends Size, ScreenPoint {
  x1: number;
  x2: number;
  y1: number;
  y2: number;
  widthPercent: number;
  heightPercent: number;
}

export const toThreeDecimals = (value: number): number => Number(value.toFixed(3));
const clamp = (value: number, most: number): number => Math.min(Math.max(value, 0), most);

/** How far along a length the point lies, from 0 to 1. */
export const shareOf = (at: number, length: number): number =>
  length ? toThreeDecimals(clamp(at / length, 1)) : 0;

export const computeXPathDepth = ({ xpath }: PageSourceElement): number => xpath.split('/').length - 1;

/** The page source of some apps has elements that are not to be seen. */
export const elementIsNotVisibleOrDisplayed = ({ visible, displayed }: PageSourceElement): boolean =>
  [visible, displayed].some(shown => String(shown) === 'false');

const corners = /\[(-?\d+),(-?\d+)\]\[(\d+),(\d+)\]/;

function parseAndroidPoint(
  element: PageSourceElement,
  displayRatio: number,
  scaleFactor: number,
): ElementScreenBox | undefined {
  const { bounds } = element;
  if (!bounds) return undefined;
  const numbers = corners.exec(bounds)?.slice(1).map(Number);
  if (!numbers) {
    console.error('Error parsing Android point', bounds);
    return undefined;
  }
  const [x1, y1, x2, y2] = numbers as [number, number, number, number];
  const place = { x: x1, y: y1, width: x2 - x1, height: y2 - y1 };
  return scale(place, scaleFactor * displayRatio, computeXPathDepth(element));
}

const parseIOSPoint = (
  element: PageSourceElement,
  displayRatio: number,
  scaleFactor: number,
): ElementScreenBox => scale(element, scaleFactor * displayRatio, computeXPathDepth(element));

const scale = (
  { x, y, width, height }: Size & { x: number; y: number },
  factor: number,
  xPathDepth: number,
): ElementScreenBox => ({
  top: y * factor,
  left: x * factor,
  width: width * factor,
  height: height * factor,
  xPathDepth,
});

/** Where the element's box is drawn on the image; nothing for an element that gets none. */
export function computeLocationValuesFromParsedElement(
  element: PageSourceElement,
  displayRatio: number,
  image: Size,
  showOutOfBounds: boolean,
  scaleFactor: number,
): ElementScreenBox | undefined {
  if (elementIsNotVisibleOrDisplayed(element)) return undefined;
  if (!element.bounds && !element.type) return { top: 0, left: 0, width: 0, height: 0, xPathDepth: 0 };
  const parse = element.bounds ? parseAndroidPoint : parseIOSPoint;
  const box = parse(element, displayRatio, scaleFactor);
  return box && !showOutOfBounds ? clip(box, image) : box;
}

function clip(box: ElementScreenBox, image: Size): ElementScreenBox | undefined {
  const right = box.left + box.width;
  const bottom = box.top + box.height;
  if (box.left > image.width || right < 0 || box.top > image.height || bottom < 0) return undefined;
  const left = Math.max(box.left, 0);
  const top = Math.max(box.top, 0);
  return {
    ...box,
    left,
    top,
    width: Math.min(right, image.width) - left,
    height: Math.min(bottom, image.height) - top,
  };
}

/** Where on the shown screenshot the pointer is. */
export function getClickPointInfo(
  event: { clientX: number; clientY: number },
  image: HTMLImageElement,
  renderedScaleFactor: number,
): MobileClickPoint {
  const { left, top, width, height } = image.getBoundingClientRect();
  const x = event.clientX - left;
  const y = event.clientY - top;
  return {
    x,
    y,
    xPercent: toThreeDecimals(clamp(x / width, 1)),
    yPercent: toThreeDecimals(clamp(y / height, 1)),
    timestamp: Date.now(),
    trainingImageInfo: { height: image.naturalHeight, width: image.naturalWidth, renderedScaleFactor },
  };
}

/** The box between two points, whichever way it was drawn. While it is being drawn, it ends at the pointer. */
export function calculateSelectBoxInfo(
  [start, released]: readonly [MobileClickPoint, MobileClickPoint?],
  current: MobileClickPoint,
): SelectBoxInfo {
  const end = released ?? current;
  const { width, height } = start.trainingImageInfo;
  const [x1, x2] = inOrder(start.x, clamp(end.x, width));
  const [y1, y2] = inOrder(start.y, clamp(end.y, height));
  const [left, right] = inOrder(start.xPercent, clamp(end.xPercent, 1));
  const [top, bottom] = inOrder(start.yPercent, clamp(end.yPercent, 1));
  return {
    x1,
    x2,
    y1,
    y2,
    width: x2 - x1,
    height: y2 - y1,
    widthPercent: toThreeDecimals(right - left),
    heightPercent: toThreeDecimals(bottom - top),
    xPercent: left,
    yPercent: top,
  };
}

const inOrder = (a: number, b: number): [number, number] => (b < a ? [b, a] : [a, b]);
