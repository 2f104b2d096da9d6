import { useEffect } from 'react';

/** Ctrl+S, or Cmd+S, wherever in the window the keyboard is. */
export function useSaveKey(save: () => unknown): void {
  useEffect(() => {
    const listen = (event: KeyboardEvent) => {
      if (event.key.toLowerCase() !== 's' || !(event.ctrlKey || event.metaKey)) return;
      event.preventDefault();
      // Some fields write what was typed when they are left.
      const field = document.activeElement as HTMLElement | null;
      field?.blur();
      field?.focus();
      void save();
    };
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  });
}
