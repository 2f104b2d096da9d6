/*
 * Keeps one training session payload and its type in the config store under a single key, so a new
 * save replaces the one before.
 */
import { configStore } from '../../shell/settings/stores.ts';
import type { TrainingSessionPayload, TrainingSessionType } from './test-payload.ts';

const key = 'lastTrainingSessionPayload';
const tag = '[DEV FEATURE ONLY]';

/** While the application is developed, the last session can be started again from a menu. */
export function setLastTrainingSessionPayload(
  payload: TrainingSessionPayload,
  sessionType: TrainingSessionType,
): void {
  // A failed write is only logged, and the caller goes on without the cached copy.
  try {
    configStore.set(key, { payload, sessionType });
    console.log(
      `${tag} the training session payload has been cached. You can launch it directly at any given time via the INTERNAL system menu`,
    );
  } catch (error) {
    const problem = 'There was an issue caching the training session payload for quick iteration via the';
    console.error(`${tag} ${problem} INTERNAL MENU.`, error);
  }
}

/**
 * Gives undefined as long as nothing is stored; the cast does not check the shape of what comes
 * back.
 */
export const getLastTrainingSessionPayload = () =>
  configStore.get(key) as { payload: TrainingSessionPayload; sessionType: TrainingSessionType } | undefined;
