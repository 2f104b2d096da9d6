/*
 * Tells whether a press on a slider landed away from its handle, and if so returns the slider with
 * the pressed place.
 */
import { handleAt, isSlider, membersOf, sliderHandlePixels } from '../../model/page/dom/index.ts';
import type { PressPlace } from '../../model/page/index.ts';
import { placeInBox } from './press-place.ts';

export interface SliderHold {
  slider: Element;
  place: PressPlace;
}

/** Nothing where the handle is: a replay takes hold of it there by itself. */
export function holdOf(pressed: Element, event: MouseEvent): SliderHold | undefined {
  if (!isSlider(pressed)) return undefined;
  const box = membersOf(pressed).getBoundingClientRect();
  const place = placeInBox(box, event);
  const handle = handleAt(pressed, pressed.valueAsNumber);
  // Places are percentages of the box: a gap of 5 on a slider 200 pixels wide is 10 pixels.
  const isHandle = Math.abs(((place.x - handle.x) * box.width) / 100) <= sliderHandlePixels;
  return isHandle ? undefined : { slider: pressed, place };
}
