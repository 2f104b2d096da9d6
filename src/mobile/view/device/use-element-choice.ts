import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import type { PageSourceElementsMap } from '../../shared/page-source.ts';
import { boxesUnder, type HighlightBox } from './highlight-boxes.ts';

/** A pointer that is on its way marks nothing. */
const hoverDelayMs = 40;

interface Point {
  x: number;
  y: number;
}

interface Hovered {
  /** All that could be meant, the most likely first. */
  candidates: readonly HighlightBox[];
  index: number;
}

const nothing: Hovered = { candidates: [], index: 0 };
const steps: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 };

/** Which of the boxes the person means: the smallest under the pointer, or one that the arrow keys lead to from there. */
export function useElementChoice(
  boxes: readonly HighlightBox[],
  elements: PageSourceElementsMap,
  onChoose: (box: HighlightBox, at?: Point) => void,
) {
  const [{ candidates, index }, setHovered] = useState(nothing);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  // The boxes of another screen are other elements.
  useEffect(() => {
    clearTimeout(timer.current);
    setHovered(boxes.length ? { candidates: [], index: 0 } : nothing);
  }, [boxes]);

  const hovered = candidates[index];
  return {
    hovered,
    hover(at: Point) {
      clearTimeout(timer.current);
      timer.current = setTimeout(() => {
        const under = boxesUnder(boxes, elements, at);
        // A pointer that trembles keeps what the arrow keys have chosen.
        const isSame =
          under.length === candidates.length && under.every((box, place) => box === candidates[place]);
        if (!isSame) setHovered({ candidates: under, index: 0 });
      }, hoverDelayMs);
    },
    leave() {
      clearTimeout(timer.current);
      setHovered(nothing);
    },
    choose(at: Point) {
      const under = boxesUnder(boxes, elements, at);
      const chosen = hovered && under.includes(hovered) ? hovered : under[0];
      if (chosen) onChoose(chosen, at);
    },
    onKeyDown(event: KeyboardEvent) {
      if (event.key === 'Enter' && hovered) onChoose(hovered);
      else if (steps[event.key]) {
        const all = candidates.length > 1 ? candidates : boxes;
        const from = hovered ? all.indexOf(hovered) : -1;
        const to = from < 0 && steps[event.key]! < 0 ? all.length - 1 : from + steps[event.key]!;
        setHovered({ candidates: all, index: (to + all.length) % Math.max(all.length, 1) });
      } else return;
      event.preventDefault();
    },
  };
}
