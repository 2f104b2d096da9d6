import {
  type CloseSecondaryWindowMessageEnum,
  OpenSecondaryWindowMessageEnum,
  RazarevoOpenSecondaryWindowAction,
  RazarevoViewActions,
  RendererType,
  WISH_SECONDARY_WINDOW_CLOSED,
} from './local-pages.ts';

/** For hosts that open the trainer's pages by name. */
export enum TrainerPageNames {
  Main = 'main',
}

/** In front of the name in the titles of the application's windows. */
export const VORN_WINDOW_TITLE_PREFIX = 'vorn :: ';

/** How the local pages ask for windows and close them. */

export function openPathInNewAppWindow(path: string, rendererType = RendererType.Default): void {
  window.desktopApi.send(RazarevoViewActions.OPEN_PATH_IN_NEW_WINDOW, { path, rendererType });
}

export function openSecondaryWindow(message: OpenSecondaryWindowMessageEnum, path?: string): void {
  window.desktopApi.send(RazarevoOpenSecondaryWindowAction.OPEN_SECONDARY_WINDOW, { message, path });
}

export function closeSecondaryWindow(closeMessage: CloseSecondaryWindowMessageEnum): void {
  window.desktopApi.send(closeMessage);
}

/** The window's page may ask first. */
export function wishSecondaryWindowClosed(pageName: string): void {
  window.desktopApi.send(WISH_SECONDARY_WINDOW_CLOSED, pageName);
}

const trackedWindow = (event: string, name: string) => ({
  type: 'SEGMENT_TRACKING_EVENT',
  meta: { analytics: { eventType: 'track' as const, eventPayload: { event, properties: { name } } } },
});

/** `name` is the window's name in the usage analytics. */
export const secondaryWindowOpened = (name: string) =>
  trackedWindow('Razarevo Secondary Window Opened', name);
export const secondaryWindowClosed = (name: string) =>
  trackedWindow('Razarevo Secondary Window Closed', name);

export const openReleaseNotes = () => (dispatch: (action: { type: string }) => unknown) => {
  openSecondaryWindow(OpenSecondaryWindowMessageEnum.OPEN_RELEASE_NOTES);
  dispatch(secondaryWindowOpened('Release Notes'));
};
