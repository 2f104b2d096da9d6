/** What a `*.bench.ts` file exports by default. `npm run bench` runs them all; no figure ever fails a build. */
export type Bench = () => Promise<BenchReport>;

interface BenchReport {
  title: string;
  /** What to hold the figures against, in words. */
  aim: string;
  /** What stands beside each figure. */
  beside: string;
  figures: Figure[];
}

export interface Figure {
  name: string;
  ms: number;
  besideMs: number;
  /** What it may take at most. Figures with an aim stand once more in the table at the end. */
  atMost?: { ms?: number; times?: number };
}

/** The same for what is counted, not measured. */
export type TableBench = () => Promise<BenchTable>;

interface BenchTable {
  title: string;
  aim: string;
  columns: string[];
  /** A row of one cell is a heading. */
  rows: string[][];
}

export function median(values: number[]): number {
  return values.toSorted((a, b) => a - b)[values.length >> 1] ?? Number.NaN;
}

/** What else the machine does only ever adds to a time. */
export const best = (values: number[]): number => Math.min(...values);

/** In the whole system's time, which pages know, too. */
export const now = (): number => performance.timeOrigin + performance.now();

/** Settles in a page with the time at which a frame has shown what the expression looks for. */
export const painted = (expression: string): string => `new Promise(done => {
  const look = () => ${expression}
    ? requestAnimationFrame(() => setTimeout(() => done(performance.timeOrigin + performance.now())))
    : requestAnimationFrame(look);
  look();
})`;
