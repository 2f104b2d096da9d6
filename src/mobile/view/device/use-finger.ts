import { type MouseEvent, type PointerEvent, useEffect, useRef, useState } from 'react';
import type { MobileClickPoint } from '../../shared/geometry.ts';

/** A finger that trembles is not on its way. */
const leastWay = 8;
const longPressMs = 600;

interface FingerHandlers {
  pointOf: (event: PointerEvent) => MobileClickPoint | undefined;
  onTap?: ((point: MobileClickPoint) => void) | undefined;
  onLongPress?: ((point: MobileClickPoint) => void) | undefined;
  onDrag?: ((from: MobileClickPoint, to: MobileClickPoint) => void) | undefined;
}

const isFar = (from: MobileClickPoint, to: MobileClickPoint): boolean =>
  Math.hypot(to.x - from.x, to.y - from.y) >= leastWay;

/** The pointer as a finger on the screen: it taps, stays for a long press, or draws a line. */
export function useFinger({ pointOf, onTap, onLongPress, onDrag }: FingerHandlers) {
  const start = useRef<MobileClickPoint>(undefined);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  /** While it is being drawn. */
  const [line, setLine] = useState<[from: MobileClickPoint, to: MobileClickPoint]>();
  const lift = () => {
    clearTimeout(timer.current);
    start.current = undefined;
    setLine(undefined);
  };
  useEffect(() => () => clearTimeout(timer.current), []);

  return {
    line,
    handlers: {
      onPointerDown(event: PointerEvent<HTMLElement>) {
        const point = event.button === 0 ? pointOf(event) : undefined;
        if (!point) return;
        event.currentTarget.setPointerCapture(event.pointerId);
        start.current = point;
        if (!onLongPress) return;
        timer.current = setTimeout(() => {
          lift();
          onLongPress(point);
        }, longPressMs);
      },
      onPointerMove(event: PointerEvent) {
        const from = start.current;
        const to = from && pointOf(event);
        if (!from || !to || (!line && !isFar(from, to))) return;
        clearTimeout(timer.current);
        setLine([from, to]);
      },
      onPointerUp(event: PointerEvent) {
        const from = start.current;
        const to = from && pointOf(event);
        lift();
        if (!from || !to) return;
        if (line || isFar(from, to)) onDrag?.(from, to);
        else onTap?.(from);
      },
      onPointerCancel: lift,
      // The keyboard stays where somebody types: the next field gets the next text.
      onMouseDown: (event: MouseEvent) => event.preventDefault(),
    },
  };
}
