import {
  SettingsChannel,
  type SettingsMessage,
  SettingsMessageTypes,
  type SettingsValues,
} from '../../../shell/channels/settings.ts';

const ask = (message: SettingsMessage): string => window.desktopApi.sendSync(SettingsChannel, message);

export const sendSettingsMessage = (message: SettingsMessage): void =>
  window.desktopApi.send(SettingsChannel, message);

/** Settings that begin anew forget more than their values: what was never chosen follows from the rest. */
export type EditedSettings = SettingsValues & { beginAnew?: boolean };

/** Gives the reason when they could not be stored. */
export const saveSettings = ({ beginAnew: beginsAnew = false, ...values }: EditedSettings): string =>
  ask({ type: SettingsMessageTypes.update, values, beginsAnew });

export const firstBrowserAndProxy = (): Partial<SettingsValues> =>
  JSON.parse(ask({ type: SettingsMessageTypes.getFirst }));

export const readSettings = (): SettingsValues => JSON.parse(ask({ type: SettingsMessageTypes.get }));
