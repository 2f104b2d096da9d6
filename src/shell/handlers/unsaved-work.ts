import { currentPerson } from '../main/authenticator.ts';
import { getMainWindow } from '../main/state.ts';
import { forgetUnsavedWork, readUnsavedWork } from '../main/unsaved-work.ts';
import { takeBackSavesLeft } from '../main/whole-saves.ts';
import { type SessionKind, surroundings } from '../surroundings.ts';
import { translate } from '../texts/translate.ts';
import { showQuestion } from '../windows/dialogs.ts';
import { startSessionAgain } from './training-sessions.ts';

const discard = 0;
const goOn = 1;

/** What this person had not saved when the application ended without asking. All questions come before any window. */
export async function offerUnsavedWork(): Promise<void> {
  await takeBackSavesLeft();
  const { testBrowser, apiTestEditor } = surroundings();
  const wanted: Awaited<ReturnType<typeof readUnsavedWork>> = [];
  // There is one trainer. What stays is offered at the next start.
  const isTrainerTaken = () =>
    testBrowser?.isTrainingWindowActive() || wanted.some(({ kind }) => kind === 'training');
  for (const work of await readUnsavedWork(currentPerson())) {
    const { id, kind, name } = work;
    if (kind === 'save') continue;
    if (kind === 'training' && isTrainerTaken()) continue;
    // Who has thought better of logging out still has its window.
    if (apiTestEditor?.isOpen(id)) continue;
    const answer = await showQuestion(getMainWindow(), {
      message: translate(name ? 'common:unsaved.title' : 'common:unsaved.unnamed', { name }),
      detail: translate('common:unsaved.detail'),
      buttons: [translate('common:unsaved.discard'), translate('common:unsaved.continue')],
      defaultId: goOn,
      // Whoever does not decide loses nothing.
      cancelId: -1,
    });
    if (answer === discard) forgetUnsavedWork(id);
    if (answer === goOn) wanted.push(work);
  }
  // The trainer comes last, and stands in front.
  for (const { id, kind, content } of wanted) {
    if (kind === 'api-test') await apiTestEditor?.takeUpApiTest(id, content);
  }
  for (const { kind, content } of wanted) {
    if (kind === 'training')
      await startSessionAgain(content as { payload: unknown; sessionType: SessionKind });
  }
}
