import { timeStampOf } from './records/record-message.ts';

interface Point {
  x: number;
  y: number;
}

/** By then a hand that is slow has let go of a button. */
const longestPressMs = 450;
/** Whoever sets out sooner has not waited for anything. */
const shortestRestMs = 100;
/** Nobody waits for as long as somebody thinks. */
const longestRestMs = 1_000;
/** Maps glide on with the speed of the last moment. */
const longestGlideMs = 200;
/** Carousels with that of a shorter one. */
const lateMs = 100;
/** Less is no other speed. */
const smallestHurryPixels = 10;

/** Nothing waits for a longer way before it takes a press for a drag. */
const longestPressPixels = 16;
const shortestMovePixels = 2;

/** A hand that draws is never quite straight. */
const shortestTurnPixels = 8;
const finestMovePixels = 3;
/** Of its length, for a way around something. */
const smallestBend = 0.2;
/** Whoever draws sees more of it. */
const finestTurnPixels = 1;

export const roundUp = (milliseconds: number, step: number): number => Math.ceil(milliseconds / step) * step;

/** Where the pointer goes from a press on, in pixels from there, and how long it takes its time. */
export class PointerWay {
  private readonly points: Point[] = [{ x: 0, y: 0 }];
  private readonly times: number[];
  /** Where it was once it had set out. */
  start: Point | undefined;
  private setOutAt: number | undefined;
  private movedAt = 0;

  constructor(private readonly press: PointerEvent) {
    this.times = [timeStampOf(press)];
  }

  add(event: PointerEvent, isFar: boolean): void {
    const { clientX, clientY } = this.press;
    const point = { x: Math.round(event.clientX - clientX), y: Math.round(event.clientY - clientY) };
    this.points.push(point);
    this.movedAt = timeStampOf(event);
    this.times.push(this.movedAt);
    if (Math.hypot(point.x, point.y) >= finestMovePixels) this.setOutAt ??= this.movedAt;
    if (isFar) this.start ??= point;
  }

  /** Of a press that was longer than it takes. */
  heldUntil(release: MouseEvent): { heldMs?: number } {
    const heldMs = timeStampOf(release) - timeStampOf(this.press);
    return heldMs < longestPressMs ? {} : { heldMs: roundUp(heldMs, 10) };
  }

  /** How the drag has begun. */
  begin(): { start?: Point; moves?: Point[]; heldMs?: number } {
    const { start, setOutAt } = this;
    if (!start || !setOutAt) return {};
    const heldMs = Math.min(setOutAt - timeStampOf(this.press), longestRestMs);
    return {
      start,
      moves: this.firstMoves(),
      ...(heldMs >= shortestRestMs && { heldMs: roundUp(heldMs, 10) }),
    };
  }

  /** Until no page can take it for a press any more. */
  private firstMoves(): Point[] {
    const moves: Point[] = [];
    let last = this.points[0]!;
    for (const point of this.points) {
      if (Math.hypot(last.x, last.y) >= longestPressPixels) break;
      if (Math.hypot(point.x - last.x, point.y - last.y) < shortestMovePixels) continue;
      moves.push(point);
      last = point;
    }
    return moves;
  }

  /** As that of somebody who turns a knob. */
  isRound(): boolean {
    const [first, last] = [this.points[0]!, this.points.at(-1)!];
    const length = Math.hypot(last.x - first.x, last.y - first.y);
    return this.points.some(point => distanceFromLine(point, first, last) > length * smallestBend);
  }

  /** Wherever it is by now. */
  hasBeenAway(pixels: number): boolean {
    return this.points.some(({ x, y }) => Math.hypot(x, y) >= pixels);
  }

  /** From the press to the release, and how long the pointer had come to rest by then: 0 where it was on its way. */
  pace(release: MouseEvent): { tookMs: number; restMs: number; late?: Point } {
    const tookMs = Math.min(timeStampOf(release) - timeStampOf(this.press), longestRestMs);
    const restMs = this.restUntil(release);
    const late = restMs ? undefined : this.lateMove(timeStampOf(release) - lateMs);
    return { tookMs: roundUp(tookMs, 10), restMs, ...(late && { late }) };
  }

  /** How far it has gone since then, where it was slower or quicker than before. */
  private lateMove(since: number): Point | undefined {
    const { points, times } = this;
    const next = times.findIndex(time => time > since);
    if (next < 1) return undefined;
    const [before, after, last] = [points[next - 1]!, points[next]!, points.at(-1)!];
    const share = (since - times[next - 1]!) / (times[next]! - times[next - 1]!);
    const gone = (way: 'x' | 'y') => Math.round(last[way] - before[way] - (after[way] - before[way]) * share);
    const late = { x: gone('x'), y: gone('y') };
    const evenly = lateMs / (since + lateMs - times[0]!);
    const isOther = Math.hypot(late.x - last.x * evenly, late.y - last.y * evenly) >= smallestHurryPixels;
    return isOther ? late : undefined;
  }

  private restUntil(release: MouseEvent): number {
    const restMs = Math.min(timeStampOf(release) - this.movedAt, longestGlideMs);
    return restMs < shortestRestMs ? 0 : roundUp(restMs, 10);
  }

  /** What is let go before that may glide on. */
  rest(release: MouseEvent): { restMs?: number } {
    const restMs = this.restUntil(release);
    return restMs ? { restMs } : {};
  }

  /** How it has ended, where the whole way counts and not only its end. */
  end(release: MouseEvent): { turns?: Point[]; restMs?: number } {
    const { points } = this;
    const turns = turnsOf(points, shortestTurnPixels).length ? turnsOf(points, finestTurnPixels) : [];
    return { ...(turns.length && { turns }), ...this.rest(release) };
  }

  /** Each move after those that it has begun with, up to its end. */
  onwards(): { moves?: Point[] } {
    const moves: Point[] = [];
    let last = this.firstMoves().at(-1) ?? this.points[0]!;
    for (const point of this.points.slice(this.points.indexOf(last) + 1)) {
      if (Math.hypot(point.x - last.x, point.y - last.y) < finestMovePixels) continue;
      moves.push(point);
      last = point;
    }
    const end = this.points.at(-1)!;
    if (moves.length && end !== last) moves[moves.length - 1] = end;
    return moves.length > 1 ? { moves } : {};
  }
}

/** The points without which a way of straight lines would leave the real one by more than that. */
function turnsOf(points: readonly Point[], pixels: number): Point[] {
  const [first, last] = [points[0]!, points.at(-1)!];
  const away = points.map(point => distanceFromLine(point, first, last));
  const farthest = Math.max(...away);
  if (farthest <= pixels) return [];
  const at = away.indexOf(farthest);
  return [...turnsOf(points.slice(0, at + 1), pixels), points[at]!, ...turnsOf(points.slice(at), pixels)];
}

function distanceFromLine({ x, y }: Point, from: Point, to: Point): number {
  const [across, down] = [to.x - from.x, to.y - from.y];
  const length = across ** 2 + down ** 2;
  const share = length && Math.min(Math.max(((x - from.x) * across + (y - from.y) * down) / length, 0), 1);
  return Math.hypot(x - from.x - across * share, y - from.y - down * share);
}
