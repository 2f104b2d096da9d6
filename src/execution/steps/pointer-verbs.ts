import { say } from '../../model/page/index.ts';
import { pressArgsIn } from '../../model/steps/script/index.ts';
import { awaitSave } from '../answers-to-step.ts';
import { dragByEvents, releaseOn, takeHold } from '../drag.ts';
import { onShownElement } from '../finding/hover-to-show.ts';
import { hover, press } from '../pointer.ts';
import { StepFailure } from '../step-failure.ts';
import type { Verbs } from './verbs.ts';

export const pointerVerbs: Verbs<
  'click' | 'double_click' | 'right_click' | 'hover' | 'click_and_hold' | 'release'
> = {
  click: async ({ find, savedTo, ...how }, run) => {
    if (savedTo) await awaitSave(run, savedTo);
    return onShownElement(run, find, async target => {
      await press(run, target, 'click', pressArgsIn(how));
      return say`Clicked ${target.phrase}.`;
    });
  },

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

  hover: ({ find, place }, run) =>
    onShownElement(run, find, async target => {
      const { held, hosts } = run.session;
      if (held?.isHtml5 && held.frame === target.frame)
        await hosts.call(target.frame, 'restOnTheWay', [held.key, target.key, held.place]);
      else await hover(run, target, place);
      return say`Moved the pointer over ${target.phrase}.`;
    }),

  click_and_hold: ({ find, isHtml5, ...how }, run) =>
    onShownElement(run, find, async target => {
      if (isHtml5) run.session.held = { ...target, isHtml5, ...(how.place && { place: how.place }) };
      else await takeHold(run, target, find, how);
      return say`Took hold of ${target.phrase}.`;
    }),

  release: async ({ find, isHtml5, ...how }, run) => {
    const { held } = run.session;
    if (!held)
      throw new StepFailure(
        say`Nothing is held that could be released: a click and hold has to come before.`,
      );
    const { target, remark } = isHtml5
      ? await run.onElement(find, async target => ({
          target,
          remark: await dragByEvents(run, held, target, how),
        }))
      : await releaseOn(run, find, how);
    return { said: say`Released ${held.phrase} on ${target.phrase}.`, ...(remark && { remark }) };
  },
};
