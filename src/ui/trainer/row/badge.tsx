/*
 * Draws a small label with an optional icon and tooltip: a button when there is a click handler,
 * otherwise a plain span. Both forms share one look and one content, while the ARIA and data
 * attributes go to the button alone. The button takes its tab index from the TabStops context and
 * is disabled during a replay. ParameterLines turns pairs of name and value into lines, which the
 * parameter badges put into their tooltips.
 */
import type { AriaAttributes, ReactNode } from 'react';
import { isReplayActive } from '../../../trainer/store/selectors.ts';
import { classNames, dataAttributes } from '../../kit/attributes.ts';
import { Icon } from '../../kit/icon.tsx';
import { Tip } from '../../kit/tip.tsx';
import type { IconProps, Placement } from '../../kit/types.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import styles from './row.module.css';
import { useTabIndex } from './tab-stops.ts';

/**
 * Because the ARIA attributes are part of the props, a parent that uses the badge as a toggle can
 * hand over aria-expanded and the like; the rest parameter collects them.
 */
interface BadgeProps extends AriaAttributes {
  icon?: IconProps['name'] | undefined;
  children: ReactNode;
  tooltip?: ReactNode;
  tooltipPlacement?: Placement;
  /** Without it the badge only says something. */
  onClick?: ((event: React.MouseEvent<HTMLElement>) => void) | undefined;
  disabled?: boolean;
  isWarning?: boolean;
  className?: string | undefined;
  data?: Record<string, string>;
}

/**
 * A word or two about a step, below its sentence. Can be the toggle of a menu. While a test runs, nothing can be
 * changed by it.
 */
export function Badge({
  icon,
  children,
  tooltip,
  tooltipPlacement = 'bottom-start',
  onClick,
  disabled,
  isWarning,
  className,
  data,
  ...aria
}: BadgeProps) {
  const isRunning = useAppSelector(isReplayActive);
  // Read before the choice between button and span, so that the order of hooks stays the same when
  // onClick comes or goes between renders.
  const tabIndex = useTabIndex();
  const look = classNames(
    'badge',
    onClick && 'clickable',
    isWarning && 'warning-badge',
    className,
    styles.badge,
    isWarning && styles.warningBadge,
  );
  // The space after the icon is an expression of its own, since JSX drops whitespace that contains
  // a line break.
  const content = (
    <>
      {icon && <Icon name={icon} size="xs" ariaLabel="" />}
      {icon && ' '}
      {children}
    </>
  );
  return (
    <Tip text={tooltip} placement={tooltipPlacement}>
      {onClick ? (
        <button
          type="button"
          {...aria}
          {...dataAttributes(data)}
          className={look}
          tabIndex={tabIndex}
          disabled={disabled || isRunning}
          onClick={onClick}
        >
          {content}
        </button>
      ) : (
        <span className={look}>{content}</span>
      )}
    </Tip>
  );
}

/** One line for each: "name = value". */
export const ParameterLines = ({ parameters }: { parameters: readonly [name: string, value: unknown][] }) =>
  parameters.map(([name, value]) => (
    <div key={name}>
      {name} = {value === undefined || value === null ? <i>undefined</i> : String(value)}
    </div>
  ));
