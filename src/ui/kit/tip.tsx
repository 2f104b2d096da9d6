import { Popper } from '@mui/material';
import { type ReactNode, useEffect, useId, useRef, useState } from 'react';
import styles from './tip.module.css';
import type { Placement } from './types.ts';

/** A pointer that only passes by opens nothing. */
const hoverDelayMs = 400;

/**
 * What a control does, shown beside it while the pointer rests on it or the keyboard is at it. Costs next to nothing
 * until then, so each row of a long list can have some.
 */
export function Tip({ text, placement = 'bottom', children, className }: TipProps) {
  const around = useRef<HTMLSpanElement>(null);
  const [openedBy, setOpenedBy] = useState<'pointer' | 'focus'>();
  const open = openedBy !== undefined;
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const id = useId();

  const show = (by: 'pointer' | 'focus') => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setOpenedBy(by), by === 'pointer' ? hoverDelayMs : 0);
  };
  const hide = () => {
    clearTimeout(timer.current);
    setOpenedBy(undefined);
  };
  useEffect(() => () => clearTimeout(timer.current), []);
  useEffect(() => {
    if (openedBy !== 'pointer') return;
    // A control that was disabled under the pointer does not tell when it leaves.
    const follow = ({ target }: Event) => {
      if (!around.current?.contains(target as Node)) setOpenedBy(undefined);
    };
    const page = document.documentElement;
    const left = new AbortController();
    for (const type of ['pointermove', 'pointerleave']) page.addEventListener(type, follow, left);
    return () => left.abort();
  }, [openedBy]);

  if (text === undefined || text === null || text === '') return children;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only listens to what happens to the control inside
    <span
      ref={around}
      className={className ?? styles.around}
      aria-describedby={open ? id : undefined}
      // Not "enter", which React misses where the pointer comes from something that has just been replaced.
      onPointerOver={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget as Node | null)) show('pointer');
      }}
      onPointerLeave={hide}
      onPointerDown={hide}
      // Not with the focus: whoever gets it back from a menu or a dialog has read this before.
      onKeyUp={event => event.key === 'Tab' && show('focus')}
      onBlur={hide}
      onKeyDown={event => {
        if (event.key !== 'Escape' || !open) return;
        event.stopPropagation();
        hide();
      }}
    >
      {children}
      {open && (
        <Popper
          open
          anchorEl={around.current}
          placement={placement}
          className={styles.popper ?? ''}
          modifiers={[{ name: 'offset', options: { offset: [0, 6] } }]}
        >
          <div id={id} role="tooltip" className={styles.tip}>
            {text}
          </div>
        </Popper>
      )}
    </span>
  );
}

interface TipProps {
  /** Without one there is nothing but the control. */
  text?: ReactNode;
  placement?: Placement;
  children: ReactNode;
  className?: string | undefined;
}
