import { type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { classNames } from '../../../ui/kit/attributes.ts';
import { Icon } from '../../../ui/kit/icon.tsx';
import styles from './mobile-cursor-zone.module.css';

export type CursorType = 'circle' | 'clock' | 'crosshair' | 'default';

interface MobileCursorZoneProps {
  disabled?: boolean;
  type: CursorType;
  content: ReactNode;
}

const drawn: readonly CursorType[] = ['circle', 'clock'];

/** On the device's screen the pointer is a finger, a clock or a cross. */
export function MobileCursorZone({ disabled = false, type, content }: MobileCursorZoneProps) {
  const cursor = useRef<HTMLSpanElement>(null);
  const [isInside, setInside] = useState(false);
  const isDrawn = !disabled && drawn.includes(type);
  // Without React: it has to stay at the hand.
  const follow = ({ clientX, clientY, currentTarget }: PointerEvent) => {
    const { left, top } = currentTarget.getBoundingClientRect();
    cursor.current?.style.setProperty('translate', `${clientX - left}px ${clientY - top}px`);
  };
  return (
    <div
      className={classNames(
        styles.zone,
        isDrawn && styles.ownCursor,
        !disabled && type === 'crosshair' && styles.cross,
      )}
      onPointerEnter={event => {
        follow(event);
        setInside(true);
      }}
      onPointerLeave={() => setInside(false)}
      onPointerMove={follow}
    >
      {content}
      {/* It stays where the pointer was last, also while another one is shown. */}
      <span
        ref={cursor}
        aria-hidden="true"
        className={classNames(styles.cursor, isDrawn && isInside && styles.shown)}
      >
        {type === 'clock' ? <Icon name="clock" size="lg" ariaLabel="" /> : <i className={styles.circle} />}
      </span>
    </div>
  );
}
