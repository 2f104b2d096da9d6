import { type PressPlace, say } from '../../model/page/index.ts';
import { pressArgsIn } from '../../model/steps/script/index.ts';
import { onShownElement } from '../finding/hover-to-show.ts';
import type { HeldTarget, Target } from '../finding/target.ts';
import { hover, press, release } from '../pointer.ts';
import { StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import type { Verbs } from './verbs.ts';

const at = (place: PressPlace | undefined) => (place ? { place } : {});

/** Elements that the page lets the browser drag hear of it by events and not by the pointer. */
async function dragByEvents(
  run: StepRun,
  held: HeldTarget,
  target: Target,
  place: PressPlace | undefined,
): Promise<void> {
  const { hosts } = run.session;
  run.beginToAct();
  if (held.frame === target.frame) {
    await hosts.call(target.frame, 'simulateDrag', [held.key, target.key, place]);
    return;
  }
  const data = await hosts.call(held.frame, 'dragAway', [held.key]);
  await hosts.call(target.frame, 'dropFromOutside', [target.key, data, place]);
  await hosts.call(held.frame, 'endDrag', [held.key]);
}

export const pointerVerbs: Verbs<
  'click' | 'double_click' | 'right_click' | 'hover' | 'click_and_hold' | 'release'
> = {
  click: ({ find, ...how }, run) =>
    onShownElement(run, find, async target => {
      await press(run, target, 'click', pressArgsIn(how));
      return say`Clicked ${target.phrase}.`;
    }),

  double_click: ({ find, ...how }, run) =>
    onShownElement(run, find, async target => {
      await press(run, target, 'double-click', { count: 2, ...pressArgsIn(how) });
      return say`Double-clicked ${target.phrase}.`;
    }),

  right_click: ({ find, ...how }, run) =>
    onShownElement(run, find, async target => {
      await press(run, target, 'right-click', { button: 'right', ...pressArgsIn(how) });
      return say`Right-clicked ${target.phrase}.`;
    }),

  hover: ({ find }, run) =>
    onShownElement(run, find, async target => {
      await hover(run, target);
      return say`Moved the pointer over ${target.phrase}.`;
    }),

  click_and_hold: ({ find, isHtml5, place }, run) =>
    onShownElement(run, find, async target => {
      if (!isHtml5) await press(run, target, 'click and hold', { hold: true, ...at(place) });
      run.session.held = { ...target, ...at(place) };
      return say`Took hold of ${target.phrase}.`;
    }),

  release: ({ find, isHtml5, steps, place, start, hasMoved = false }, run) =>
    run.onElement(find, async target => {
      const { held } = run.session;
      if (!held)
        throw new StepFailure(
          say`Nothing is held that could be released: a click and hold has to come before.`,
        );
      const way = { ...(steps && { steps }), ...at(place), ...(start && { start }), hasMoved };
      let hasFollowed = true;
      if (isHtml5) await dragByEvents(run, held, target, place);
      else hasFollowed = await release(run, held, target, way);
      run.session.held = undefined;
      const said = say`Released ${held.phrase} on ${target.phrase}.`;
      if (hasFollowed) return said;
      return {
        said,
        remark: say`The page has not moved ${held.phrase}, as it did when the step was recorded.`,
      };
    }),
};
