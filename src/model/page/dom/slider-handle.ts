/*
 * Recognises range inputs and turns a value into the place of the handle, in percent of the
 * slider's box.
 */
import type { PressPlace } from '../press-place.ts';
import { getTagNameFromElement } from './element-kinds.ts';
import { membersOf } from './members.ts';

export const sliderHandlePixels = 16;

export const isSlider = (element: Element): element is HTMLInputElement =>
  getTagNameFromElement(element) === 'input' && (element as HTMLInputElement).type === 'range';

/** Where the browser draws the handle of a slider that lies from left to right. */
export function handleAt(slider: HTMLInputElement, value: number): PressPlace {
  const { width } = membersOf(slider).getBoundingClientRect();
  const [from, to] = [Number(slider.min || 0), Number(slider.max || 100)];
  const share = to > from ? Math.min(Math.max((value - from) / (to - from), 0), 1) : 0;
  // The handle's middle stays 8 pixels from either end: 80 pixels wide at a quarter of the range,
  // 8 + 16 gives 30 percent.
  const x = ((sliderHandlePixels / 2 + share * (width - sliderHandlePixels)) / width) * 100;
  return { x, y: 50 };
}
