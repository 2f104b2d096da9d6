import { useEffect, useRef } from 'react';
import { DECIDE_CLOSING, LET_CLOSE, SECONDARY_WINDOW_CLOSING } from '../../../shell/channels/local-pages.ts';

/** What the wish to close the window has waited for. */
export const letWindowClose = (): void => window.desktopApi.send(LET_CLOSE);

/** The page of a secondary window or of the trainer is asked before the window closes, whoever wants that. Gives what drops the wish. */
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
