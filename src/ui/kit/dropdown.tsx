/*
 * Gives the button passed as `toggle` an open state and floats a panel at it. With `items` the
 * panel is a menu, otherwise a dialog around `children`, which may be a function that receives the
 * way to close it. Each opening and closing goes through `change`, so `onToggle` hears of all of
 * them.
 */
import { cloneElement, type MouseEvent, type ReactElement, useId, useRef, useState } from 'react';
import { Floating } from './floating.tsx';
import { MenuEntries } from './menu.tsx';
import type { DropupAwareDropdownProps, IconButtonProps } from './types.ts';

type Toggle = ReactElement<IconButtonProps>;

/**
 * A menu at its button. One that lies in the lowest third of the trainer window opens upwards; this is decided when
 * the pointer first comes to it, and then stays.
 */
export function DropupAwareDropdown({
  trainerHeight,
  toggle,
  items,
  head,
  children,
  id,
  ariaLabel,
  alignRight,
  disabled,
  onToggle,
  className,
  menuClassName,
}: DropupAwareDropdownProps) {
  const around = useRef<HTMLSpanElement>(null);
  const [open, setOpen] = useState(false);
  // Undefined until the pointer has been over the button; a menu opened by keyboard before that
  // goes downwards.
  const [dropup, setDropup] = useState<boolean>();
  const ownId = useId();
  const menuId = id ?? ownId;

  const change = (next: boolean) => {
    setOpen(next);
    onToggle?.(next);
  };
  // For a choice made inside: the focus returns to the button, as it would otherwise be lost with
  // the panel. The other ways of closing leave the focus alone.
  const closeAndReturn = () => {
    around.current?.querySelector<HTMLElement>('button')?.focus();
    change(false);
  };
  const { props } = toggle as Toggle;

  return (
    <span
      ref={around}
      className={className}
      style={{ display: 'inline-flex' }}
      onPointerOver={() => {
        // Adding the scroll offset measures from the top of the page. With a `trainerHeight` of
        // 900 the limit is 600: a button at 650 opens upwards, one at exactly 600 downwards.
        const top = around.current!.getBoundingClientRect().top + window.scrollY;
        setDropup(decided => decided ?? top > (trainerHeight * 2) / 3);
      }}
    >
      {cloneElement(toggle as Toggle, {
        disabled: disabled ?? props.disabled,
        tooltip: open ? undefined : props.tooltip,
        'aria-haspopup': items ? 'menu' : 'dialog',
        'aria-expanded': open,
        'aria-controls': open ? menuId : undefined,
        // Cloning replaces the button's own handler, so it is called from here, before the state
        // changes.
        onClick: (event: MouseEvent<HTMLElement>) => {
          props.onClick?.(event);
          change(!open);
        },
      })}
      {open && (
        <Floating
          anchor={around}
          onClose={() => change(false)}
          placement={`${dropup ? 'top' : 'bottom'}-${alignRight ? 'end' : 'start'}`}
          className={menuClassName}
          {...(!items && {
            id: menuId,
            role: 'dialog',
            'aria-label': ariaLabel ?? props.ariaLabel ?? props.label,
          })}
        >
          {head}
          {items ? (
            <MenuEntries
              items={items}
              id={menuId}
              label={ariaLabel}
              onChosen={closeAndReturn}
              onLeave={() => change(false)}
            />
          ) : typeof children === 'function' ? (
            children(closeAndReturn)
          ) : (
            children
          )}
        </Floating>
      )}
    </span>
  );
}
