import { useSyncExternalStore } from 'react';
import { RazarevoConfigActions } from '../../../shell/channels/local-pages.ts';
import {
  SettingsChannel,
  SettingsMessageTypes,
  type TrainerSettings,
} from '../../../shell/channels/settings.ts';

type Settings = Pick<TrainerSettings, 'autoscroll' | 'ignoreIframes'>;

const defaults: Settings = { autoscroll: true, ignoreIframes: false };
const listeners = new Set<() => void>();
let known: Settings | undefined;

/** The main process keeps them; this window asks once and tells of each change. */
function read(): Settings {
  known ??= {
    ...defaults,
    ...JSON.parse(window.desktopApi.sendSync(RazarevoConfigActions.GET_TRAINER_SETTINGS)),
  };
  return known!;
}

export function updateTrainerSetting(name: keyof Settings, value: boolean): void {
  known = { ...read(), [name]: value };
  window.desktopApi.send(SettingsChannel, {
    type: SettingsMessageTypes.updateField,
    values: { field: `trainerSettings.${name}`, value },
  });
  for (const listener of [...listeners]) listener();
}

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => listeners.delete(listener);
};

export const useTrainerSettings = (): Settings => useSyncExternalStore(subscribe, read);
