import { ClickAwayListener, Popper } from '@mui/material';
import type { ReactNode, RefObject } from 'react';
import { classNames } from './attributes.ts';
import styles from './floating.module.css';
import type { Placement } from './types.ts';

/**
 * A surface beside the control that opened it. Escape and a click elsewhere close it, and the keyboard goes back to
 * where it came from.
 */
export function Floating({
  anchor,
  at,
  onClose,
  placement = 'bottom-start',
  keepSide = false,
  inPlace = false,
  className,
  children,
  ...attributes
}: FloatingProps) {
  const close = () => {
    const control = anchor.current?.querySelector<HTMLElement>('button, a, input, [tabindex]');
    (control ?? anchor.current)?.focus();
    onClose();
  };
  return (
    <Popper
      open
      anchorEl={() => (at ? { getBoundingClientRect: () => new DOMRect(at.x, at.y) } : anchor.current!)}
      placement={placement}
      disablePortal={inPlace}
      className={styles.layer ?? ''}
      modifiers={[
        { name: 'offset', options: { offset: [0, 4] } },
        { name: 'flip', enabled: !keepSide },
        { name: 'preventOverflow', options: { padding: 8, altAxis: true } },
      ]}
    >
      <ClickAwayListener
        mouseEvent="onPointerDown"
        onClickAway={event => {
          // The control that has opened the panel closes it by itself, but not when it is asked for a menu.
          const asksForMenu = 'button' in event && event.button === 2;
          if (asksForMenu || !anchor.current?.contains(event.target as Node)) onClose();
        }}
      >
        {/* biome-ignore lint/a11y/noStaticElementInteractions: only for the key that closes what is inside */}
        <div
          {...attributes}
          className={classNames(styles.surface, className)}
          onKeyDown={event => {
            if (event.key !== 'Escape' || event.nativeEvent.isComposing) return;
            event.stopPropagation();
            close();
          }}
        >
          {children}
        </div>
      </ClickAwayListener>
    </Popper>
  );
}

interface FloatingProps {
  anchor: RefObject<HTMLElement | null>;
  /** Where the pointer asked for it, in place of beside the anchor. */
  at?: { x: number; y: number } | undefined;
  onClose: () => void;
  placement?: Placement;
  /** Stays on the side of `placement`, also where there is more room on the other one. */
  keepSide?: boolean;
  /** Drawn inside its parent, not on top of the page. */
  inPlace?: boolean;
  className?: string | undefined;
  id?: string;
  role?: 'dialog' | 'group';
  'aria-label'?: string;
  children: ReactNode;
}
