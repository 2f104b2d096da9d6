import { useEffect, useRef } from 'react';

/** For a screen that asks something: Escape is its "Cancel", wherever the keyboard is. */
export function useEscapeKey(onEscape: () => void): void {
  const latest = useRef(onEscape);
  latest.current = onEscape;
  useEffect(() => {
    const hear = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || event.isComposing) return;
      // A menu or a list inside the screen closes first, and an editor of code is left by this key.
      const isTaken = event.defaultPrevented || (event.target as Element).closest?.('.ace_editor');
      if (!isTaken) latest.current();
    };
    window.addEventListener('keydown', hear);
    return () => window.removeEventListener('keydown', hear);
  }, []);
}
