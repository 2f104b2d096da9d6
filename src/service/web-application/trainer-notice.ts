import { useSyncExternalStore } from 'react';
import { TrainerMessageToUiAction } from '../../shell/channels/web-application.ts';
import { onDesktopMessage } from './desktop.ts';
import type { TextKey } from './texts.ts';

const notices: Partial<Record<TrainerMessageToUiAction, TextKey | undefined>> = {
  [TrainerMessageToUiAction.TRAINER_INITIALIZING_EVENT]: 'trainer.initializing',
  [TrainerMessageToUiAction.TRAINER_STARTED_EVENT]: 'trainer.started',
  [TrainerMessageToUiAction.TRAINER_ERROR_EVENT]: 'trainer.error',
  [TrainerMessageToUiAction.TRAINER_CLOSED_EVENT]: undefined,
  [TrainerMessageToUiAction.TRAINER_CANCELED_EVENT]: undefined,
};

/** Where a page that was loaded anew finds it again; the desktop tells only of changes. */
const key = 'vorn.trainer';
const changed = new EventTarget();
let notice = (sessionStorage.getItem(key) as TextKey | null) ?? undefined;

/** What there is to say of the trainer, which runs beside this page. */
export function setTrainerNotice(next: TextKey | undefined): void {
  notice = next;
  if (next === 'trainer.started') sessionStorage.setItem(key, next);
  else sessionStorage.removeItem(key);
  changed.dispatchEvent(new Event('change'));
}

/** Whoever goes on to something else knows by then that the trainer did not start. */
export function endTrainerError(): void {
  if (notice === 'trainer.error') setTrainerNotice(undefined);
}

onDesktopMessage(({ action }) => {
  if (action in notices) setTrainerNotice(notices[action]);
});

const subscribe = (listener: () => void) => {
  changed.addEventListener('change', listener);
  return () => changed.removeEventListener('change', listener);
};

export const useTrainerNotice = (): TextKey | undefined => useSyncExternalStore(subscribe, () => notice);
