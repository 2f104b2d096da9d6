import type { Session } from './connection.ts';

/**
 * The browser asks before it leaves a window's own page. Whether the window closes is the application's to decide; no
 * other page may take its place.
 */
export function guardWindow(
  session: Session,
  { targetId, address }: { targetId: string; address: string },
  mayClose: () => boolean,
): void {
  let leavingFor: string | undefined;
  session.on('Page.frameStartedNavigating', ({ frameId, url }) => {
    if (frameId === targetId) leavingFor = url;
  });
  session.on('Page.frameStoppedLoading', ({ frameId }) => {
    if (frameId === targetId) leavingFor = undefined;
  });
  session.on('Page.javascriptDialogOpening', ({ type, frameId }) => {
    if (type !== 'beforeunload' || frameId !== targetId) return;
    const accept = leavingFor === undefined ? mayClose() : leavingFor === address;
    leavingFor = undefined;
    session.tell('Page.handleJavaScriptDialog', { accept });
  });
}
