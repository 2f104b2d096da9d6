import type { Mouse } from 'puppeteer-core';
import type { Point } from './page-host/contract.ts';
import type { StepRun } from './step-run.ts';

/** One in each frame that the browser draws, as of a quick hand. Who needs more says so in the step. */
const defaultMoves = 8;
/** The browser tells the page of no more than one in that time. */
const frameMs = 17;
/** A drawing is made of what the pointer passes. */
const drawnPixels = 5;
/** A hand that goes straight down is never quite straight. */
const shortestStretchPixels = 16;

type Pointer = Pick<Mouse, 'move'>;

export const away = ({ x, y }: Point, by: Point): Point => ({ x: x + by.x, y: y + by.y });
const distance = (from: Point, to: Point): number => Math.hypot(to.x - from.x, to.y - from.y);

/** `share`: of the way. */
const between = (from: Point, to: Point, share: number): Point => ({
  x: from.x + (to.x - from.x) * share,
  y: from.y + (to.y - from.y) * share,
});

/** The same way to where its end is now, which it leaves out. */
export function stretched(moves: readonly Point[], to: Point): Point[] {
  const last = moves.at(-1);
  if (!last) return [];
  const share = (before: number, now: number) =>
    Math.abs(before) < shortestStretchPixels ? 1 : now / before;
  const [across, down] = [share(last.x, to.x), share(last.y, to.y)];
  return moves.slice(0, -1).map(({ x, y }) => ({ x: x * across, y: y * down }));
}

/** Pages measure a drag from where they first take it for one: a hand is hardly under way by then. */
export async function setOut(mouse: Pointer, from: Point, to: Point): Promise<void> {
  const length = distance(from, to);
  for (const pixels of [1, 3, 6].filter(each => each < length)) {
    const { x, y } = between(from, to, pixels / length);
    await mouse.move(x, y);
  }
}

/** In small moves, from the first place on: pages follow them. */
export async function goAlong(
  mouse: Pointer,
  way: readonly Point[],
  fewestMoves = defaultMoves,
): Promise<void> {
  const lengths = way.slice(1).map((point, at) => distance(way[at]!, point));
  const length = lengths.reduce((sum, each) => sum + each, 0) || 1;
  const moves = lengths.length > 1 ? Math.max(fewestMoves, length / drawnPixels) : fewestMoves;
  for (const [at, to] of way.slice(1).entries()) {
    const isLast = at === lengths.length - 1;
    const count = Math.max(Math.round((moves * lengths[at]!) / length), 1);
    for (let move = 1; move <= count; move++) {
      // Slower towards the end, like a hand: some lists ask which way the pointer goes over the last entry.
      const share = isLast ? 1 - (1 - move / count) ** 2 : move / count;
      const { x, y } = between(way[at]!, to, share);
      await mouse.move(x, y);
    }
  }
}

/** Carousels and maps go on with the speed of that time. */
const lateMs = 100;

/** A push that ends on its way, and at that time: carousels and maps go on from it. `late`: what it goes at the end. */
export async function flick(
  run: StepRun,
  mouse: Pointer,
  [from, to]: readonly [Point, Point],
  endsAt: number,
  late?: Point,
): Promise<void> {
  const begunAt = performance.now();
  const lateAt = endsAt - lateMs;
  if (late && lateAt > begunAt) {
    const corner = away(to, { x: -late.x, y: -late.y });
    await goEvenly(run, mouse, [from, corner], [begunAt, lateAt]);
    await goEvenly(run, mouse, [corner, to], [lateAt, endsAt]);
  } else await goEvenly(run, mouse, [from, to], [begunAt, endsAt]);
}

async function goEvenly(
  run: StepRun,
  mouse: Pointer,
  [from, to]: readonly [Point, Point],
  [begunAt, endsAt]: readonly [number, number],
): Promise<void> {
  const lengthMs = endsAt - begunAt;
  const moves = Math.max(Math.round(lengthMs / frameMs), 2);
  // Where a busy page answers late, a push that waited for it would lose its speed.
  const heard: Promise<void>[] = [];
  for (let move = 1; move <= moves; move++) {
    const { x, y } = between(from, to, move / moves);
    const answer = mouse.move(x, y);
    heard.push(answer);
    // Told of at the end.
    answer.catch(() => {});
    const leftMs = begunAt + (lengthMs * move) / moves - performance.now();
    if (leftMs > 0) await run.pause(leftMs);
  }
  await Promise.all(heard);
}
