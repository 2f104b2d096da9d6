import { useEffect, useRef } from 'react';
import { DECIDE_CLOSING, SECONDARY_WINDOW_CLOSING } from '../../../shell/channels/local-pages.ts';

/** The page of a secondary window is asked before the window closes, whoever wants that. Gives what drops the wish. */
export function useClosingWindow(leave: () => void): () => void {
  const latest = useRef(leave);
  latest.current = leave;
  useEffect(() => {
    const stop = window.desktopApi.on(SECONDARY_WINDOW_CLOSING, () => latest.current());
    window.desktopApi.send(DECIDE_CLOSING, true);
    return () => {
      stop?.();
      window.desktopApi.send(DECIDE_CLOSING, false);
    };
  }, []);
  return () => window.desktopApi.send(DECIDE_CLOSING, true);
}
