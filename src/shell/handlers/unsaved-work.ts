import { currentPerson } from '../main/authenticator.ts';
import { getMainWindow } from '../main/state.ts';
import { forgetUnsavedWork, readUnsavedWork } from '../main/unsaved-work.ts';
import { type SessionKind, surroundings } from '../surroundings.ts';
import { translate } from '../texts/translate.ts';
import { showQuestion } from '../windows/dialogs.ts';
import { startSessionAgain } from './training-sessions.ts';

const discard = 0;
const goOn = 1;

/** What this person had not saved when the application ended without asking. */
export async function offerUnsavedWork(): Promise<void> {
  const { testBrowser, apiTestEditor } = surroundings();
  for (const { id, kind, name, content } of await readUnsavedWork(currentPerson())) {
    // There is one trainer. What stays is offered at the next start.
    if (kind === 'training' && testBrowser?.isTrainingWindowActive()) continue;
    const answer = await showQuestion(getMainWindow(), {
      message: translate(name ? 'common:unsaved.title' : 'common:unsaved.unnamed', { name }),
      detail: translate('common:unsaved.detail'),
      buttons: [translate('common:unsaved.discard'), translate('common:unsaved.continue')],
      defaultId: goOn,
      // Whoever does not decide loses nothing.
      cancelId: -1,
    });
    if (answer === discard) forgetUnsavedWork(id);
    if (answer !== goOn) continue;
    if (kind === 'training')
      await startSessionAgain(content as { payload: unknown; sessionType: SessionKind });
    else await apiTestEditor?.takeUpApiTest(id, content);
  }
}
