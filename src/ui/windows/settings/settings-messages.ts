import {
  SettingsChannel,
  type SettingsMessage,
  SettingsMessageTypes,
  type SettingsValues,
} from '../../../shell/channels/settings.ts';

export const sendSettingsMessage = (message: SettingsMessage): void =>
  window.desktopApi.send(SettingsChannel, message);

/** Gives the reason when they could not be stored. */
export const saveSettings = (values: SettingsValues): string =>
  window.desktopApi.sendSync(SettingsChannel, { type: SettingsMessageTypes.update, values });

export const readSettings = (): SettingsValues =>
  JSON.parse(window.desktopApi.sendSync(SettingsChannel, { type: SettingsMessageTypes.get }));
