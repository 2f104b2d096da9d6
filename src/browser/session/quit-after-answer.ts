import type { DesktopWindow } from '../../platform/index.ts';
import { desktop } from '../../shell/desktop.ts';
import { surroundings } from '../../shell/surroundings.ts';
import { getPresentRecordingState } from '../../trainer/store/selectors.ts';
import { getState } from '../../trainer/store/store.ts';

/**
 * Quitting had to wait for a question: it goes on when the answer ends the session. Who cancels stays, and so does who
 * has a test that could not be saved.
 */
export function quitAfterAnswer(trainer: DesktopWindow, question: DesktopWindow): void {
  const stops = [
    trainer.on('closed', () => {
      stop();
      desktop().quit();
    }),
  ];
  const stop = () => {
    for (const off of stops.splice(0)) off();
  };
  const stopWithoutSave = () => {
    if (!getPresentRecordingState(getState()).saveInProgress) stop();
  };
  question.on('closed', () => {
    // Who discards the changes has closed the trainer by the next turn.
    setImmediate(() => {
      if (trainer.isDestroyed()) return;
      stops.push(surroundings().store.subscribe(stopWithoutSave));
      stopWithoutSave();
    });
  });
}
