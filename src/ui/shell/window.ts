import { TRAINER_WINDOW_MARKER } from '../../shell/channels/local-pages.ts';

/** Whether this window is the one that shows a test's steps. */
export const isTrainer = (): boolean =>
  window.desktopApi.processArgs?.includes(TRAINER_WINDOW_MARKER) ?? false;
