import { type Phrase, say } from '../../model/page/index.ts';
import type { ChromeFrame } from '../chrome/chrome-frame.ts';
import { findHostGlobal } from '../find-host/contract.ts';
import type { Point, ReadyAnswer, ReadyRequest } from '../page-host/contract.ts';
import { StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import { type Target, TargetGone } from './target.ts';

type Problem = Extract<ReadyAnswer, { problem: unknown }>;

const reasons: Record<
  Exclude<Problem['problem'], 'gone' | 'background'>,
  (by: Phrase | undefined) => Phrase
> = {
  hidden: () => say`it is not visible`,
  moving: () => say`it does not stop moving`,
  disabled: () => say`it is disabled`,
  readonly: () => say`it cannot be changed`,
  covered: (by = say`another element`) => say`${by} covers it`,
  outside: () => say`it cannot be scrolled into view`,
};

/** `doing`: "click". */
export const impossible = (doing: string, phrase: Phrase, problem: Phrase): StepFailure =>
  new StepFailure(say`Could not ${doing} ${phrase}: ${problem}.`);

/** In the page's window. */
type Reached = Extract<ReadyAnswer, { point: unknown }> & { inFrame: Point };

/** What comes up by itself is there by then. */
const drawingMs = 250;
/** What comes up under the pointer, or goes once it has left what it belongs to. */
const pointedMs = 1_000;
/** Notices stay for as long as the pointer is on them. */
const besidePage: Point = { x: -1, y: -1 };

/** Waits until the element can be acted on and gives its place in the page's window. `doing`: "click". */
export async function reach(
  run: StepRun,
  { frame, key, phrase }: Target,
  needs: ReadyRequest['needs'],
  doing: string,
  how: Pick<ReadyRequest, 'place' | 'keepsMenuClosed' | 'isDragged'> = {},
): Promise<Reached> {
  const timeoutMs = run.patience.act;
  const until = performance.now() + timeoutMs;
  const waits = [drawingMs, pointedMs];
  for (let mayBeHidden = false; ; ) {
    run.goOn();
    const request = {
      timeoutMs: Math.max(until - performance.now(), 0),
      needs,
      mayBeHidden,
      ...(waits.length > 0 && { coveredMs: waits[0]! }),
      ...how,
    };
    const answer = await run.session.hosts.call(frame, 'makeReady', [key, request], timeoutMs);
    const place = 'point' in answer ? await placeInPage(run, frame, answer.point, needs === 'press') : answer;
    if ('x' in place && 'point' in answer) {
      const { x, y, width, height } = answer.box;
      const box = { x: x + place.x - answer.point.x, y: y + place.y - answer.point.y, width, height };
      return { ...answer, point: place, inFrame: answer.point, box };
    }
    const { problem, by, comesUpAt } = place as Problem;
    if (problem === 'gone') throw new TargetGone();
    if (problem === 'background') {
      await frame.page().bringToFront();
      mayBeHidden = true;
      continue;
    }
    if (comesUpAt && waits.length && performance.now() < until) {
      const isFirst = waits.shift() === drawingMs;
      const shown = isFirst ? await placeInPage(run, frame, comesUpAt, false) : besidePage;
      if ('x' in shown) await frame.page().mouse.move(shown.x, shown.y);
      continue;
    }
    if (performance.now() >= until) throw impossible(doing, phrase, reasons[problem](by));
  }
}

/** From a place in a frame's own window to the one in the page's window, frame by frame. */
export async function placeInPage(
  run: StepRun,
  frame: ChromeFrame,
  point: Point,
  mustBeFree: boolean,
): Promise<Point | Problem> {
  let place = point;
  for (let at = frame, parent = at.parentFrame(); parent; at = parent, parent = at.parentFrame()) {
    // Its host has to be there before its elements can be asked.
    await run.session.hosts.prepare(parent);
    const answer = await parent.callOnOwner<Point | Problem>(
      at,
      run.session.hosts.world,
      `function (global, ...args) { return globalThis[global].placeInOwner(this, ...args); }`,
      [findHostGlobal, place, mustBeFree],
    );
    if ('problem' in answer) return answer;
    place = answer;
  }
  return place;
}
