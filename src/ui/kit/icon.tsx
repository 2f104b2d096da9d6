/*
 * Looks up a drawing by name and renders it inside a tooltip, with size, motion and color classes
 * chosen from the props and the name. Props that are not picked out by name end up as inline
 * style. An empty ariaLabel hides the sign from assistive technology; leaving it out announces the
 * name.
 */
import { classNames } from './attributes.ts';
import styles from './icon.module.css';
import { icons } from './icons.ts';
import { Tip } from './tip.tsx';
import type { IconProps, Size } from './types.ts';

const pixels: Record<Size, number> = { xs: 14, sm: 16, md: 18, lg: 24 };

/** Turns around for as long as it is shown. */
const spinning = new Set(['sync', 'spinner']);

/** A sign by its name; a name that nobody drew shows nothing. */
export function Icon({
  name,
  ariaLabel = name,
  dataTestId,
  iconClassName,
  size = 'md',
  spin,
  onClick,
  tooltip,
  tooltipPlacement,
  ref,
  ...spacing
}: IconProps) {
  // Only the table's own keys count. A plain lookup would also find inherited members, so a name
  // such as "constructor" would be rendered as if it were a component.
  if (!Object.hasOwn(icons, name)) return null;
  const Sign = icons[name as keyof typeof icons];
  return (
    <Tip text={tooltip} placement={tooltipPlacement ?? 'bottom'}>
      <Sign
        ref={ref}
        size={pixels[size]}
        strokeWidth={1.75}
        data-testid={dataTestId}
        className={classNames(
          styles.icon,
          iconClassName,
          (spin || spinning.has(name)) && styles.spin,
          name === 'ai_loading' && styles.twinkle,
          name === 'ai_stars_gradient' && styles.ai,
          onClick && styles.clickable,
        )}
        style={spacing}
        {...(ariaLabel ? { role: 'img', 'aria-label': ariaLabel } : { 'aria-hidden': true })}
        {...(onClick && { onClick })}
      />
    </Tip>
  );
}
