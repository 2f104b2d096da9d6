import { desktop } from './desktop.ts';
import { getApiWrapper } from './http/api-wrapper.ts';
import { downloadPdfFile } from './http/pdf-download.ts';
import { makeRequest } from './http/requests.ts';
import { uploadBytes } from './http/upload.ts';
import { getVornAppView } from './main/state.ts';
import { fetchIntoUploadCache } from './main/upload-cache.ts';
import { emitCustomEventToVornApp, type WebAppMessage } from './main/web-app-messages.ts';
import { trackEvent } from './reporting/analytics.ts';
import { getTrainerSettings } from './settings/settings.ts';
import { surroundings } from './surroundings.ts';
import { openSecondaryWindowFor } from './windows/secondary-windows.ts';

interface UsageEvent {
  event: string;
  properties: Record<string, unknown>;
  integrations?: Record<string, boolean>;
}

const getTrainingWindow = () => surroundings().testBrowser?.getTrainingWindow();

/** What the trainer core needs of the shell, in the form in which it asks for it. */
export const trainerServices = {
  service: { api: getApiWrapper, makeRequest, downloadPdfFile, uploadBytes },
  webApplication: {
    post: (message: { action: string }) =>
      emitCustomEventToVornApp(getVornAppView(), message as WebAppMessage),
    focus: () => getVornAppView()?.page.focus(),
  },
  trainerWindow: {
    send(channel: string, payload: unknown): boolean {
      const window = getTrainingWindow();
      window?.page.send(channel, payload);
      return window !== undefined;
    },
    focus: () => getTrainingWindow()?.focus(),
    // The window was opened on its own path, so there is nothing to send it to.
    uiLoaded() {},
    async closeSession() {
      const { testBrowser, mobile } = surroundings();
      await Promise.all([testBrowser?.closeSession(), mobile?.closeSession()]);
    },
    openSecondaryWindow: openSecondaryWindowFor as (message: string, path?: string) => void,
    closeSecondaryWindow: (message: string) => desktop().channels.emit(message),
  },
  downloadFolder: { fetchUpload: fetchIntoUploadCache },
  trainerSettings: getTrainerSettings,
  track: ({ event, properties, integrations }: UsageEvent) => trackEvent(event, properties, integrations),
};
