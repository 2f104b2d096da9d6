import { memo } from 'react';
import type { LogLine } from '../../../trainer/store/slices/output.ts';
import styles from './run-output.module.css';
import { RunOutputLine, useLineTexts } from './run-output-line.tsx';

/** So many lines are drawn and laid out together, or not at all. */
const linesInPart = 100;
const usualLineHeight = 28;

interface RunOutputLinesProps {
  lines: readonly LogLine[];
  /** Each new line is brought into view. */
  isFollowed?: boolean;
}

/** Every line of a run, also of one that goes on for hours. */
export function RunOutputLines({ lines, isFollowed = true }: RunOutputLinesProps) {
  const starts = Array.from({ length: Math.ceil(lines.length / linesInPart) }, (_, at) => at * linesInPart);
  return (
    <div className={styles.lines}>
      {starts.map(start => {
        const part = lines.slice(start, start + linesInPart);
        return (
          <Part
            key={start}
            lines={part}
            isLast={start + part.length === lines.length}
            isFollowed={isFollowed}
          />
        );
      })}
    </div>
  );
}

interface PartProps {
  lines: readonly LogLine[];
  isLast: boolean;
  isFollowed: boolean;
}

const Part = memo(
  ({ lines, isLast, isFollowed }: PartProps) => {
    const texts = useLineTexts();
    return (
      <ol
        className={styles.part}
        style={{ containIntrinsicHeight: `auto ${lines.length * usualLineHeight}px` }}
      >
        {lines.map((line, at) => {
          const isNewest = isLast && at === lines.length - 1;
          // A step that is under way is told of again when it is over.
          if (line.isUnderWay && !isNewest) return null;
          // biome-ignore lint/suspicious/noArrayIndexKey: lines only ever follow one another
          return <RunOutputLine key={at} line={line} texts={texts} isNewest={isNewest && isFollowed} />;
        })}
      </ol>
    );
  },
  // Lines are only ever added.
  (before, now) =>
    before.isLast === now.isLast &&
    before.lines.length === now.lines.length &&
    before.lines[0] === now.lines[0],
);
