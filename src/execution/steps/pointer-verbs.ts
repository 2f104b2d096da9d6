import { onShownElement } from '../hover-to-show.ts';
import { hover, press, release } from '../pointer.ts';
import { StepFailure } from '../step-failure.ts';
import type { Verbs } from './verbs.ts';

/** As many moves as the release form proposes. */
const defaultReleaseMoves = 20;

export const pointerVerbs: Verbs<
  'click' | 'double_click' | 'right_click' | 'hover' | 'click_and_hold' | 'release'
> = {
  click: ({ find }, run) =>
    onShownElement(run, find, async target => {
      await press(run, target, 'click');
      return `Clicked ${target.phrase}.`;
    }),

  double_click: ({ find }, run) =>
    onShownElement(run, find, async target => {
      await press(run, target, 'double-click', { count: 2 });
      return `Double-clicked ${target.phrase}.`;
    }),

  right_click: ({ find }, run) =>
    onShownElement(run, find, async target => {
      await press(run, target, 'right-click', { button: 'right' });
      return `Right-clicked ${target.phrase}.`;
    }),

  hover: ({ find }, run) =>
    onShownElement(run, find, async target => {
      await hover(run, target);
      return `Moved the pointer over ${target.phrase}.`;
    }),

  click_and_hold: ({ find, isHtml5 }, run) =>
    run.onElement(find, async target => {
      if (!isHtml5) await press(run, target, 'click and hold', { hold: true });
      run.session.held = target;
      return `Took hold of ${target.phrase}.`;
    }),

  release: ({ find, isHtml5, steps = defaultReleaseMoves }, run) =>
    run.onElement(find, async target => {
      const { held, hosts } = run.session;
      if (!held)
        throw new StepFailure('Nothing is held that could be released: a click and hold has to come before.');
      if (!isHtml5) await release(run, held, target, steps);
      else if (held.frame === target.frame) {
        run.beginToAct();
        await hosts.call(target.frame, 'simulateDrag', [held.key, target.key]);
      } else throw new StepFailure('A simulated drag cannot leave its frame.');
      run.session.held = undefined;
      return `Released ${held.phrase} on ${target.phrase}.`;
    }),
};
