import type { PressPlace } from '../model/page/index.ts';
import { placeInPage } from './finding/reach.ts';
import type { Target } from './finding/target.ts';
import { press } from './pointer.ts';
import type { StepRun } from './step-run.ts';

/**
 * Takes hold of the handle and pulls it to where it has that value, as a hand would: of two handles on one field, pages ask
 * which is meant by the place of the press. False: the slider can't have that value.
 */
export async function pullSlider(
  run: StepRun,
  target: Target,
  handle: PressPlace,
  value: string,
): Promise<boolean> {
  const { frame, key } = target;
  const { hosts } = run.session;
  const { mouse } = frame.page();
  await press(run, target, 'enter text into', { place: handle, hold: true });
  try {
    const goal = await hosts.call(frame, 'placeOfValue', [key, value]);
    const point = goal && (await placeInPage(run, frame, goal, false));
    if (point && 'x' in point) await mouse.move(point.x, point.y);
    // Handles that the page draws itself are of another width than the browser's.
    return await hosts.call(frame, 'setValue', [key, value, true]);
  } finally {
    await mouse.up();
  }
}
