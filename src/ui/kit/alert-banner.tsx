/*
 * Renders a message box with the ARIA role `alert`, and the icon, title, close button and action
 * only where they are given. It keeps no state: closing calls `onClose`, and the owner has to take
 * the banner off the page. Other attributes go to the outer element before `role`, which therefore
 * stays `alert`.
 */
import './alert-banner.css';
import { useText } from '../shell/texts/use-text.ts';
import { classNames } from './attributes.ts';
import { IconButton } from './buttons.tsx';
import type { AlertBannerProps } from './types.ts';

/**
 * With the defaults the classes are `vornAlert vorn-alert-primary vorn-alert-filled`, since parts
 * that are false drop out.
 */
export function AlertBanner({
  children,
  alertTitle,
  icon,
  action,
  onClose,
  color = 'primary',
  variant = 'filled',
  narrow = false,
  isFixed = false,
  className,
  ...block
}: AlertBannerProps) {
  const text = useText('common');
  return (
    <div
      {...block}
      role="alert"
      className={classNames(
        'vornAlert',
        narrow && 'vorn-alert-narrow',
        `vorn-alert-${color}`,
        isFixed && 'vorn-alert-isFixed',
        `vorn-alert-${variant}`,
        className,
      )}
    >
      {icon && <div className="vornAlert__icon">{icon}</div>}
      <div className="vornAlert-message">
        {alertTitle && <div className="vornAlert-message__title">{alertTitle}</div>}
        <div className="vornAlert-message__text">{children}</div>
      </div>
      {onClose && (
        <IconButton
          iconName="close"
          size="xs"
          color={color}
          className="vornAlert__closeIcon"
          ariaLabel={text('alert.close.label')}
          onClick={onClose}
        />
      )}
      {action && <div className="vornAlert__action">{action}</div>}
    </div>
  );
}
