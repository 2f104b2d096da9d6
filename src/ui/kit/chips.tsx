/*
 * Draws small labels: tags that can be plain, clickable or deletable, and chips that tell the
 * stage of a feature. A tag's look and content are put together once and then placed in a button
 * or a span. The stage chip takes its text and colour from a fixed table.
 */
import { useText } from '../shell/texts/use-text.ts';
import { classNames } from './attributes.ts';
import styles from './chips.module.css';
import { Icon } from './icon.tsx';
import type { TagChipProps } from './types.ts';

export function TagChip({
  label,
  icon,
  iconTooltip,
  avatar,
  color = 'neutral',
  size = 'small',
  variant = 'filled',
  disabled = false,
  clickable = false,
  onClick,
  onDelete,
  ariaLabel,
  className,
}: TagChipProps) {
  const text = useText('common');
  const isButton = clickable && !onDelete;
  const look = classNames(
    styles.chip,
    styles[color],
    styles[variant],
    size === 'medium' && styles.medium,
    disabled && styles.disabled,
    isButton && styles.clickable,
    className,
  );
  // Shared by both forms below. The icon gets its tooltip and left margin only where the chip
  // isn't clickable.
  const content = (
    <>
      {avatar && <Avatar {...avatar} />}
      {icon && (
        <Icon
          name={icon}
          size="xs"
          ariaLabel={ariaLabel ?? ''}
          {...(!clickable && { marginLeft: 5, tooltip: iconTooltip })}
        />
      )}
      <span className={styles.label}>{label}</span>
    </>
  );
  // HTML allows no button within a button, so the one for deleting is drawn only in the span
  // below.
  if (clickable) {
    return (
      <button type="button" className={look} disabled={disabled} aria-label={ariaLabel} onClick={onClick}>
        {content}
      </button>
    );
  }
  return (
    <span className={look}>
      {content}
      {onDelete && (
        <button
          type="button"
          className={styles.delete}
          disabled={disabled}
          aria-label={text('chip.delete', { label })}
          onClick={onDelete}
        >
          <Icon name="close" size="xs" ariaLabel="" />
        </button>
      )}
    </span>
  );
}

/**
 * A picture has the name as its alternative text. Without one, the first letter is shown, 'build'
 * as 'B', and hidden from screen readers.
 */
const Avatar = ({ name, picture }: { name: string; picture?: string }) =>
  picture ? (
    <img className={styles.avatar} src={picture} alt={name} />
  ) : (
    <span className={styles.avatar} aria-hidden>
      {name.slice(0, 1).toUpperCase()}
    </span>
  );

/** How far a feature is on its way to everybody. */
export enum LabsFeatureType {
  /**
   * This is 0, so a check for truth would take it for a missing type.
   */
  EarlyAccess = 0,
  InternalBeta = 1,
  PrivateBeta = 2,
  EarlyAccessByDefault = 3,
}

/**
 * The `Record` type makes the compiler ask for an entry when a stage is added. Two stages share
 * the text and colour of early access.
 */
const stages: Record<LabsFeatureType, { text: string; color: 'primary' | 'neutral' }> = {
  [LabsFeatureType.EarlyAccess]: { text: 'labs.chip.earlyAccess', color: 'primary' },
  [LabsFeatureType.InternalBeta]: { text: 'labs.chip.internal.beta', color: 'neutral' },
  [LabsFeatureType.PrivateBeta]: { text: 'labs.chip.privateBeta', color: 'neutral' },
  [LabsFeatureType.EarlyAccessByDefault]: { text: 'labs.chip.earlyAccess', color: 'primary' },
};

interface LabsChipProps {
  featureType: LabsFeatureType;
  /** The chip stands in the label of a field. */
  label?: boolean;
  disabled?: boolean;
}

export function LabsChip({ featureType, label = false, disabled = false }: LabsChipProps) {
  const text = useText('settings');
  const stage = stages[featureType];
  // The types promise an entry, but a number from outside the enum, such as 7, has none at run
  // time; then no chip is drawn.
  if (!stage) return null;
  return (
    <span
      className={classNames(
        styles.chip,
        styles.outlined,
        styles[stage.color],
        disabled && styles.disabled,
        label && stage.color === 'primary' && styles.inLabel,
      )}
    >
      <span className={styles.label}>{text(stage.text)}</span>
    </span>
  );
}
