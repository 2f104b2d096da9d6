/** Routes of the local application's own windows, below `MAIN_ROOT`. */

export const MAIN_ROOT = '/main';
export const NOTIFICATION_BAR_PATH = 'notificationBar';
export const OUTPUT_PATH = 'output';
export const SETTINGS_PATH = 'settings';
export const RELEASE_NOTES_PATH = 'release-notes';

export const makeMainPath = (path: string): string => `${MAIN_ROOT}/${path}`;
export const getReleaseNotesPath = (): string => `main/${RELEASE_NOTES_PATH}`;
