import { type PressPlace, say } from '../../model/page/index.ts';
import { pressArgsIn } from '../../model/steps/script/index.ts';
import { onShownElement } from '../finding/hover-to-show.ts';
import { hover, press, release } from '../pointer.ts';
import { StepFailure } from '../step-failure.ts';
import type { Verbs } from './verbs.ts';

const at = (place: PressPlace | undefined) => (place ? { place } : {});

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

  release: ({ find, isHtml5, steps, place }, run) =>
    run.onElement(find, async target => {
      const { held, hosts } = run.session;
      if (!held)
        throw new StepFailure(
          say`Nothing is held that could be released: a click and hold has to come before.`,
        );
      if (!isHtml5) await release(run, held, target, { ...(steps && { steps }), ...at(place) });
      else {
        run.beginToAct();
        if (held.frame === target.frame)
          await hosts.call(target.frame, 'simulateDrag', [held.key, target.key, place]);
        else {
          const data = await hosts.call(held.frame, 'dragAway', [held.key]);
          await hosts.call(target.frame, 'dropFromOutside', [target.key, data, place]);
          await hosts.call(held.frame, 'endDrag', [held.key]);
        }
      }
      run.session.held = undefined;
      return say`Released ${held.phrase} on ${target.phrase}.`;
    }),
};
