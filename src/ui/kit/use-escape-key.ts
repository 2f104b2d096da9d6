import { useEffect, useRef } from 'react';

/** For a screen that asks something: Escape is its "Cancel", wherever the keyboard is. */
export function useEscapeKey(onEscape: () => void): void {
  const latest = useRef(onEscape);
  latest.current = onEscape;
  useEffect(() => {
    const hear = (event: KeyboardEvent) => {
      // A menu or a list inside the screen closes first.
      if (event.key === 'Escape' && !event.isComposing && !event.defaultPrevented) latest.current();
    };
    window.addEventListener('keydown', hear);
    return () => window.removeEventListener('keydown', hear);
  }, []);
}
