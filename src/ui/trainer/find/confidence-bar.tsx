import { ConfidenceLevel } from '../../../model/page/index.ts';
import { classNames } from '../../kit/attributes.ts';
import { Icon } from '../../kit/icon.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './confidence-bar.module.css';

/** One element left is the one that is meant; fewer than half of all that are alike is a good way there. */
export function confidenceOfCount(originalCount: number, filteredCount: number): ConfidenceLevel {
  if (filteredCount < 1) return ConfidenceLevel.UNKNOWN;
  if (filteredCount === 1) return ConfidenceLevel.HIGH;
  return filteredCount * 2 <= originalCount ? ConfidenceLevel.MEDIUM : ConfidenceLevel.LOW;
}

interface ElementCountBarProps {
  filteredElementCount: number;
  originalElementCount: number;
  selectedOptionCount: number;
  totalOptionCount: number;
}

/** How many elements the conditions leave. */
export function ElementCountBar({
  filteredElementCount: found,
  originalElementCount: all,
  selectedOptionCount,
  totalOptionCount,
}: ElementCountBarProps) {
  const text = useText('trainer');
  const level = confidenceOfCount(all, found);
  const isUnknown = level === ConfidenceLevel.UNKNOWN;
  const isUnclear = level === ConfidenceLevel.LOW || level === ConfidenceLevel.MEDIUM;
  return (
    <ConfidenceBar
      min={0}
      max={isUnknown ? 1 : all}
      now={isUnknown ? 0 : all - found + 1}
      level={level}
      description={isUnknown ? text('find.count.none') : text('find.count', { count: found })}
      outOfOptions={selectedOptionCount === totalOptionCount && isUnclear}
    />
  );
}

interface ConfidenceBarProps {
  min: number;
  max: number;
  now: number;
  description: string;
  level: ConfidenceLevel;
  /** There is no condition left that could tell the elements apart. */
  outOfOptions: boolean;
}

/** The misspelt one is what the guides know. */
const textClasses: Record<ConfidenceLevel, string> = {
  high: 'confidence-text-high',
  medium: 'confidence-text-medium',
  low: 'confidence-text-low',
  unknown: 'confidence-text-unkown',
};

function ConfidenceBar({ min, max, now, description, level, outOfOptions }: ConfidenceBarProps) {
  const text = useText('trainer');
  return (
    <div className={classNames(styles.place, styles[level])}>
      <div
        role="progressbar"
        aria-label={description}
        aria-valuemin={min}
        aria-valuemax={max}
        aria-valuenow={now}
        className={classNames(`confidence-bar-${level}`, styles.bar)}
      >
        <span style={{ width: `${((now - min) / (max - min || 1)) * 100}%` }} />
      </div>
      <div className={classNames(textClasses[level], styles.text)} role="status">
        <span>
          {description}{' '}
          {outOfOptions && (
            <Icon
              name="warning"
              size="xs"
              ariaLabel={text('find.out.of.options')}
              tooltip={text('find.out.of.options')}
            />
          )}
        </span>
        <span>{text(`find.confidence.${level}`)}</span>
      </div>
    </div>
  );
}
