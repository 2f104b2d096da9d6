import {
  SettingsChannel,
  type SettingsMessage,
  SettingsMessageTypes,
  type SettingsValues,
} from '../../../shell/channels/settings.ts';

export const sendSettingsMessage = (message: SettingsMessage): void =>
  window.desktopApi.send(SettingsChannel, message);

export const readSettings = (): SettingsValues =>
  JSON.parse(window.desktopApi.sendSync(SettingsChannel, { type: SettingsMessageTypes.get }));
