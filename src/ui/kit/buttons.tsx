/*
 * Draws buttons, and links that look like them. The named variants only set defaults for
 * `BaseButton`; it and `IconButton` prepare the content and leave the rest to `Pressable`. That
 * one picks a button, a plain anchor or a router link, and wraps it in a span for the spacing and
 * in a tooltip.
 */
import type { AriaAttributes, ReactNode, Ref } from 'react';
import { Link } from 'react-router';
import { classNames, dataAttributes } from './attributes.ts';
import styles from './buttons.module.css';
import { Icon } from './icon.tsx';
import { Tip } from './tip.tsx';
import type { BaseButtonProps, IconButtonProps, Size, Spacing } from './types.ts';

/** A button, or a link that looks like one. */
export function BaseButton({ label, startIcon, endIcon, ...button }: BaseButtonProps) {
  const iconSize = button.size === 'small' ? 'xs' : 'sm';
  return (
    <Pressable {...button}>
      {startIcon && <Icon name={startIcon} size={iconSize} ariaLabel="" />}
      {label !== undefined && <span className={styles.label}>{label}</span>}
      {endIcon && <Icon name={endIcon} size={iconSize} ariaLabel="" />}
    </Pressable>
  );
}

interface PressableProps extends Omit<BaseButtonProps, 'label' | 'startIcon' | 'endIcon'> {
  children: ReactNode;
  pressed?: boolean | undefined;
  look?: string | undefined;
}

/**
 * `aria-label` wins over `ariaLabel`, and `ref` over `action`. A default can only use a parameter
 * taken out before it, so `ariaLabel` and `action` have to stand earlier in the list.
 */
function Pressable({
  children,
  variant = 'outlined',
  color = 'primary',
  size = 'medium',
  look,
  linkTo,
  externalLink,
  state,
  disabled,
  fullWidth = false,
  overflowDisabled,
  tooltip,
  tooltipPlacement,
  ariaLabel,
  'aria-label': label = ariaLabel,
  data = {},
  className,
  type = 'button',
  pressed,
  action,
  ref = action,
  id,
  name,
  value,
  onClick,
  onMouseDown,
  ...rest
}: PressableProps) {
  // What isn't taken out by name above ends here, and without the prefix `aria-` it becomes inline
  // style. A new property therefore has to be named in the parameters.
  const { aria, spacing } = sortOut(rest);
  const common = {
    ...aria,
    ref: ref as Ref<HTMLButtonElement & HTMLAnchorElement>,
    id,
    className: classNames(styles.button, styles[variant], styles[color], styles[size], look, className),
    'aria-label': label,
    onMouseDown,
    ...dataAttributes(data),
  };
  const link = { ...common, onClick, 'aria-disabled': disabled || undefined };

  let control = (
    <button {...common} {...{ type, name, value, disabled, onClick }} aria-pressed={pressed}>
      {children}
    </button>
  );
  // Anchors have no `disabled` attribute, so a disabled link stays the button made above. A
  // `linkTo` that isn't a string goes to the router even with `externalLink`.
  if (linkTo !== undefined && !disabled) {
    control =
      externalLink && typeof linkTo === 'string' ? (
        <a {...link} href={linkTo} target="_blank" rel="noopener noreferrer">
          {children}
        </a>
      ) : (
        <Link {...link} to={linkTo} state={state}>
          {children}
        </Link>
      );
  }
  return (
    <Tip
      text={tooltip}
      placement={tooltipPlacement ?? 'bottom'}
      className={fullWidth ? styles.fullWidth : undefined}
    >
      <span
        className={classNames(
          'button-spacing',
          styles.spacing,
          fullWidth && styles.fullWidth,
          overflowDisabled && styles.clipped,
        )}
        style={spacing}
      >
        {control}
      </span>
    </Tip>
  );
}

/**
 * `{ 'aria-expanded': true, marginLeft: 5 }` gives the first entry to `aria` and the second to
 * `spacing`.
 */
function sortOut(rest: Spacing & AriaAttributes): { aria: AriaAttributes; spacing: Spacing } {
  const isAria = ([name]: [string, unknown]) => name.startsWith('aria-');
  const entries = Object.entries(rest);
  return {
    aria: Object.fromEntries(entries.filter(isAria)),
    spacing: Object.fromEntries(entries.filter(entry => !isAria(entry))),
  };
}

/** What most people will press next; one in a place. */
export const PrimaryButton = (props: BaseButtonProps) => <BaseButton variant="contained" {...props} />;
/**
 * The caller's properties come last and win over the defaults here. A `color` passed as undefined
 * also replaces 'neutral', and `Pressable` then takes 'primary'.
 */
export const SecondaryButton = (props: BaseButtonProps) => (
  <BaseButton variant="outlined" color="neutral" {...props} />
);
export const TextButton = (props: BaseButtonProps) => <BaseButton variant="text" {...props} />;
/** For what takes something away. */
export const DangerButton = (props: BaseButtonProps) => (
  <BaseButton variant="contained" color="error" {...props} />
);

const squares: Record<Size, string | undefined> = {
  xs: styles.squareXs,
  sm: styles.squareSm,
  md: styles.squareMd,
  lg: styles.squareLg,
};

/**
 * `size` isn't handed on: it sets the icon and the square, while `Pressable` keeps its own default
 * size.
 */
export function IconButton({ iconName, label, size = 'md', ariaLabel, ...button }: IconButtonProps) {
  // An icon has no text to read out, so the first name that is set is used, and the icon's own
  // name as the last resort. An empty string counts as set.
  const name = button['aria-label'] ?? ariaLabel ?? label ?? textOf(button.tooltip) ?? iconName;
  return (
    <Pressable variant="text" color="neutral" {...button} aria-label={name} look={squares[size]}>
      <Icon name={iconName} size={size} ariaLabel="" />
    </Pressable>
  );
}

/**
 * A tooltip made of elements can't be an attribute, so the next name is tried.
 */
const textOf = (content: ReactNode) => (typeof content === 'string' ? content : undefined);
