import type { LogLine } from '../../../trainer/store/slices/output.ts';

/** A replay, or something else that the session has told between two of them. */
export interface Block {
  /** Counted from the start of the session. */
  number: number;
  /** `unmet`: nothing was done but to judge conditions, and none held. */
  outcome: 'running' | 'passed' | 'failed' | 'paused' | 'unmet' | 'note';
  began: number | undefined;
  seconds: number | undefined;
  /** What went as it should, and is folded away. */
  before: LogLine[];
  /** From the first step on that is worth a look. */
  shown: LogLine[];
  failedStep: string | undefined;
}

const hasPassed = ({ color }: LogLine) => color === 'green' || color === 'yellow';
const isFailed = ({ color }: LogLine) => color === 'red';
const isPlain = ({ color, remark, pathLink }: LogLine) => color === 'green' && !remark && !pathLink;

function blockOf(lines: readonly LogLine[], number: number): Block {
  const [first] = lines;
  const last = lines.at(-1);
  const told = lines.filter(({ replay }) => !replay);
  const failed = told.findLast(isFailed);
  const isOver = last?.replay === 'ends';
  const isPaused = lines.some(({ replay }) => replay === 'pauses');
  const start = told.findIndex(line => !isPlain(line));
  const end = start < 0 ? told.length : start;
  return {
    number,
    outcome: !first?.replay
      ? 'note'
      : failed
        ? 'failed'
        : !isOver
          ? 'running'
          : isPaused
            ? 'paused'
            : told.some(hasPassed)
              ? 'passed'
              : 'unmet',
    began: first?.timestamp,
    seconds:
      isOver && first?.timestamp && last.timestamp
        ? Math.max(1, Math.round((last.timestamp - first.timestamp) / 1000))
        : undefined,
    before: told.slice(0, end),
    shown: told.slice(end),
    failedStep: failed?.stepNumberPrefix?.trim(),
  };
}

/** The newest first. */
export function toBlocks(lines: readonly LogLine[]): Block[] {
  const groups: LogLine[][] = [];
  for (const line of lines) {
    const latest = groups.at(-1);
    const isOver = latest?.at(-1)?.replay === 'ends';
    const isNote = !line.replay && (!latest || isOver);
    if (line.replay === 'begins' || !latest || isNote) groups.push([line]);
    else latest.push(line);
  }
  return groups
    .map(blockOf)
    .filter(({ before, shown }) => before.length + shown.length > 0)
    .reverse();
}
