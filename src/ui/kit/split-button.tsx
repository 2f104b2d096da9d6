/*
 * Draws two buttons as one group: the main one acts or links at once, the arrow opens a menu of
 * further options. Whether the menu is there hangs on one `open` state, which the arrow toggles
 * and which the floating layer and the menu entries can clear. The menu is placed against the
 * whole group, not against the arrow.
 */
import { useRef, useState } from 'react';
import { useNavigate } from 'react-router';
import { useText } from '../shell/texts/use-text.ts';
import { classNames } from './attributes.ts';
import { BaseButton } from './buttons.tsx';
import { Floating } from './floating.tsx';
import { Icon } from './icon.tsx';
import { MenuEntries } from './menu.tsx';
import styles from './split-button.module.css';
import { Tip } from './tip.tsx';
import type { SplitButtonProps } from './types.ts';

/** A button with further ways to do the same beside it. */
export function SplitButton({
  label,
  defaultOnClick,
  defaultLinkTo,
  options,
  popperPlacement = 'bottom-end',
  color = 'primary',
  variant = 'contained',
  size = 'medium',
  disabled = false,
  tooltip,
  tooltipPlacement,
  className,
  data,
  ref,
}: SplitButtonProps) {
  const text = useText('common');
  const navigate = useNavigate();
  // Anchor of the menu, filled by the ref callback below along with the caller's ref.
  const group = useRef<HTMLDivElement>(null);
  const [open, setOpen] = useState(false);
  // Shared by both buttons, so that they look alike and are disabled together.
  const look = { color, variant, size, disabled };

  return (
    <Tip text={tooltip} placement={tooltipPlacement ?? 'top'}>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset brings a look and a legend of its own */}
      <div
        ref={element => {
          // One element serves two refs. React also calls this with null when the group goes away,
          // and that is passed on to the caller's ref in the same way.
          group.current = element;
          if (typeof ref === 'function') ref(element);
          else if (ref) ref.current = element;
        }}
        role="group"
        className={classNames('button-spacing', styles.group, styles[variant], className)}
      >
        <BaseButton
          {...look}
          label={label}
          className={styles.main ?? ''}
          {...(defaultLinkTo !== undefined && { linkTo: defaultLinkTo })}
          {...(defaultOnClick && { onClick: defaultOnClick })}
          {...(data && { data })}
        />
        <BaseButton
          {...look}
          label={<Icon name="arrowDropDown" size="sm" ariaLabel="" />}
          className={styles.arrow ?? ''}
          ariaLabel={text('show.more')}
          aria-haspopup="menu"
          aria-expanded={open}
          aria-controls={open ? 'split-button-menu' : undefined}
          onClick={() => setOpen(!open)}
        />
        {open && (
          <Floating anchor={group} onClose={() => setOpen(false)} placement={popperPlacement} inPlace>
            <MenuEntries
              id="split-button-menu"
              label={text('show.more')}
              onLeave={() => setOpen(false)}
              items={options.map(({ linkTo, onClick, ...option }) => ({
                ...option,
                // `linkTo` and `onClick` are taken out of the option and joined into one handler.
                // The option's own handler runs first, so it has started before the route changes;
                // it is not awaited. An option without `linkTo` stays on the page.
                onClick: () => {
                  onClick?.();
                  if (linkTo !== undefined) navigate(linkTo);
                },
              }))}
            />
          </Floating>
        )}
      </div>
    </Tip>
  );
}
