import { useEffect, useRef } from 'react';
import { SECONDARY_WINDOW_CLOSED } from '../../../shell/channels/local-pages.ts';

/** Hears when a window beside this one closes, however that came; `pageName` is what the shell calls it. */
export function useClosedWindow(pageName: string, onClosed: () => void): void {
  const latest = useRef({ pageName, onClosed });
  latest.current = { pageName, onClosed };
  useEffect(
    () =>
      window.desktopApi.on(SECONDARY_WINDOW_CLOSED, (closed: string) => {
        if (closed === latest.current.pageName) latest.current.onClosed();
      }),
    [],
  );
}
