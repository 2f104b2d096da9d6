/*
 * Lays out two sides with a movable border between them. Pointer and arrow keys both end in
 * `resize`, which keeps the width within its limits; as long as no width is set, the grid shares
 * the space equally.
 */
import { type KeyboardEvent, type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './database-query.module.css';

const minimumLeft = 280;
const minimumRight = 320;
const keyStep = 24;

interface QueryEditorSplitPaneProps {
  left: ReactNode;
  right: ReactNode;
}

/** Two sides and a border that people can move; a double click puts it back into the middle. */
export function QueryEditorSplitPane({ left, right }: QueryEditorSplitPaneProps) {
  const text = useText('database');
  const pane = useRef<HTMLDivElement>(null);
  /** Of the left side in pixels; without it both have the same. */
  const [width, setWidth] = useState<number>();

  const resize = (wanted: number) => {
    // In a pane of 1000 pixels the left side can have 280 to 680: a wish for 900 gives 680, one
    // for 100 gives 280. In a pane of 500 the widest would be 180, and the left minimum wins.
    const widest = pane.current!.clientWidth - minimumRight;
    setWidth(Math.max(minimumLeft, Math.min(wanted, widest)));
  };
  const drag = ({ clientX, currentTarget, pointerId }: PointerEvent) => {
    // The pointer also moves over the border without a press. Capture begins with the press and
    // keeps the moves coming when the pointer leaves the narrow border.
    if (currentTarget.hasPointerCapture(pointerId)) {
      resize(clientX - pane.current!.getBoundingClientRect().left);
    }
  };
  const move = (event: KeyboardEvent) => {
    const direction = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!direction) return;
    event.preventDefault();
    // Measured in the page, because there is no stored width before the first move.
    resize((pane.current!.firstElementChild as HTMLElement).offsetWidth + direction * keyStep);
  };

  return (
    <div
      ref={pane}
      className={styles.split}
      style={{ gridTemplateColumns: `${width ? `${width}px` : 'minmax(0, 1fr)'} 24px minmax(0, 1fr)` }}
    >
      {left}
      {/* biome-ignore lint/a11y/useSemanticElements: a rule can't be moved */}
      <div
        role="separator"
        aria-orientation="vertical"
        aria-label={text('query.split')}
        aria-valuenow={width ?? minimumLeft}
        aria-valuemin={minimumLeft}
        tabIndex={0}
        className={styles.resizer}
        onPointerDown={({ currentTarget, pointerId }) => currentTarget.setPointerCapture(pointerId)}
        onPointerMove={drag}
        onDoubleClick={() => setWidth(undefined)}
        onKeyDown={move}
      />
      {right}
    </div>
  );
}
