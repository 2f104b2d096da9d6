/*
 * Drives the questions that take the place of the step list: closing with changes, save conflict,
 * new branch, PDF and the window of the variables. Each test opens a real trainer page at one
 * path, while the background requests are answered by a mock that records them. The tests then act
 * as a user would and check three things: which requests were sent, which close messages went to
 * the shell, and what the page shows afterwards.
 */
import { expect, test, vi } from 'vitest';
import { faults } from '../../../test/page/faults.ts';
import { click, control, press, type } from '../../../test/page/person.ts';
import { named, openTrainer, readList } from '../../../test/page/trainer-window.tsx';
import {
  CloseSecondaryWindowMessageEnum as Close,
  SECONDARY_WINDOW_CLOSED,
} from '../../shell/channels/local-pages.ts';
import * as pdfs from '../../trainer/store/actions/pdf-testing.ts';
import { answer as answerRequest, type Request } from '../../trainer/store/background-requests.ts';
import {
  getNewBranchPath,
  getPdfTestErrorPath,
  getPdfTestPreparingPath,
  getPdfTestPromptPath,
  getVariablesViewInProgressPath,
  trainerNavigation,
} from '../../trainer/store/navigation.ts';
import * as saving from '../../trainer/store/requests/saving.ts';
import { getTrainingSessionState } from '../../trainer/store/selectors.ts';
import { logInAgain, setLoginOver } from '../../trainer/store/slices/main-ui.ts';
import { PdfActionTypes } from '../../trainer/store/slices/pdfs.ts';
import { deleteStep } from '../../trainer/store/slices/recording-state/actions.ts';
import { updateTrainingSession } from '../../trainer/store/slices/training.ts';

/**
 * The requests that these questions can send. The helper below replaces the answer to each, so
 * none of them does its real work.
 */
const answered = [
  saving.saveTrainingToAPI,
  saving.overwriteSavedTest,
  saving.createBranchAndSwitch,
  saving.closeAndResetTraining,
  pdfs.startPdfTestingPopup,
  pdfs.skipPdfTesting,
  pdfs.endPdfPreparation,
  pdfs.prepareDroppedPdf,
];

/** The trainer with a test that has changed, at one of its questions. */
async function ask(path: string, language = 'en') {
  // Starts with the steps a and b. The first is deleted below, which makes the test a changed one
  // and leaves "| b" as the list that later tests expect.
  const trainer = await openTrainer({ test: [named('a', 'b')], language });
  const asked = vi.fn();
  for (const { type } of answered) {
    // Records the fields together with the type in a single argument, so that one mock can tell
    // the requests apart.
    answerRequest({ type } as Request<any, object>, fields => async () => asked({ ...fields, type }));
  }
  trainer.main.dispatch(deleteStep([0]));
  trainer.main.dispatch(trainerNavigation(path));
  // Waits until the container of the step list is gone; a click before that could hit the old
  // screen.
  await vi.waitFor(() => expect(trainer.place.querySelector('#trainer-input-container')).toBeNull());
  return {
    ...trainer,
    asked,
    // Only the first argument of each sent message is compared.
    hasClosed: (message: Close) => trainer.sent.mock.calls.some(([sent]) => sent === message),
  };
}

const CLOSE = '/trainer/confirm-close';
const CONFLICT = '/trainer/save-conflict';

/**
 * Every path here is opened in English and in Japanese by the next test.
 */
const paths = [
  CLOSE,
  CONFLICT,
  getNewBranchPath(),
  getPdfTestPromptPath(),
  getPdfTestPreparingPath(),
  getPdfTestErrorPath(),
  getVariablesViewInProgressPath(),
];

test.each(
  paths.flatMap(path => [
    [path, 'en'],
    [path, 'ja'],
  ]),
)('%s can be used by everybody (%s)', async (path, language) => {
  const { place } = await ask(path!, language);
  // Screens load on demand, so the check for faults waits for a first button. Run earlier, it
  // could pass on a page that is still empty.
  await vi.waitFor(() => expect(place.querySelector('main button')).not.toBeNull());
  expect(await faults()).toEqual([]);
});

test.each([
  ['Save', [{ type: saving.saveTrainingToAPI.type, actionAfterSave: 'save-and-close' }]],
  ['Discard changes', [{ type: saving.closeAndResetTraining.type }]],
  ['Discard test', [{ type: saving.closeAndResetTraining.type }]],
  ['Cancel', []],
])('the trainer is closed with unsaved steps: %s', async (answer, requests) => {
  // The case named "Discard test" stands for a test that was never saved; the other three have an
  // id.
  const { asked, hasClosed, main, place } = await ask(CLOSE);
  const isNew = answer === 'Discard test';
  const { journey } = getTrainingSessionState(main.getState());
  // Without an id the session counts as new, and both the wording and the label of the discard
  // button follow from that.
  main.dispatch(updateTrainingSession({ journey: { ...journey, id: isNew ? undefined : 't' } }));
  await click(answer);
  // The close message is expected for all four answers, "Cancel" included; only the requests
  // differ.
  await vi.waitFor(() => expect(hasClosed(Close.CLOSE_CONFIRM_CLOSE_MESSAGE)).toBe(true));
  expect(place.textContent).toContain(isNew ? "'Test' is new" : "'Test' has changes");
  // Each call has one argument, so flattening gives the plain list of requests. The lengths must
  // agree as well, hence the empty list for "Cancel" proves that nothing was sent.
  expect(asked.mock.calls.flat()).toMatchObject(requests);
});

test('what somebody else has saved is overwritten only after the user has said so', async () => {
  const { asked, hasClosed } = await ask(CONFLICT);
  expect(await control('CONFIRM')).toHaveProperty('disabled', true);
  // Pressed while the button is still disabled. Had it sent anything, the single call expected at
  // the end would be two.
  await press('Enter');
  // The first radio button of the form is the choice that enables the button.
  await click((await control('CONFIRM')).closest('form')!.querySelector('[type=radio]')!);
  await click('CONFIRM');
  await vi.waitFor(() => expect(hasClosed(Close.CLOSE_SAVE_CONFLICT_MESSAGE)).toBe(true));
  expect(asked.mock.calls).toMatchObject([[{ type: saving.overwriteSavedTest.type }]]);
});

test('what somebody else has deleted is brought back at one press', async () => {
  const { asked, hasClosed, main, place } = await ask(CONFLICT);
  // The obstacle changes while the question is already open, so the screen has to follow the
  // store.
  main.dispatch(updateTrainingSession({ saveObstacle: { isDeleted: true } }));
  await vi.waitFor(() => expect(place.textContent).toContain('has deleted this test'));
  await click('Bring it back and save');
  await vi.waitFor(() => expect(hasClosed(Close.CLOSE_SAVE_CONFLICT_MESSAGE)).toBe(true));
  expect(asked.mock.calls).toMatchObject([[{ type: saving.overwriteSavedTest.type }]]);
});

test('whoever is not logged in any more is told, can log in, and goes on', async () => {
  const { asked, main } = await ask(CLOSE);
  // Added after the helper has run, because logging in is not among the requests answered there.
  answerRequest(logInAgain, () => async () => asked('log in'));
  main.dispatch(setLoginOver(true));
  await click('Log in');
  await vi.waitFor(() => expect(asked).toHaveBeenCalledExactlyOnceWith('log in'));
  // Escape must not dismiss this dialog; it goes only when the store says that the login is valid
  // again.
  await press('Escape');
  expect(document.querySelector('[role=dialog]')?.textContent).toContain('Your steps are still here');
  main.dispatch(setLoginOver(false));
  await vi.waitFor(() => expect(document.querySelector('[role=dialog]')).toBeNull());
});

test('a new branch has a name of its own', async () => {
  const { asked, place } = await ask(getNewBranchPath());
  await control('Name');
  // A name that is taken shows a message and blocks the OK button.
  await type('master');
  await vi.waitFor(() => expect(place.textContent).toContain('There is a branch of this name already'));
  expect(await control('OK')).toHaveProperty('disabled', true);
  // Typed after what is already there, giving "master of sales " with a space at the end; the
  // request is expected without it.
  await type(' of sales ');
  await press('Enter');
  // The list of steps is back once the branch has been created.
  await vi.waitFor(() => expect(readList(place)).toBe('| b'));
  expect(asked.mock.calls).toMatchObject([[{ branchName: 'master of sales' }]]);
});

test.each([
  [getPdfTestPromptPath(), 'No', PdfActionTypes.SKIP_PDF_TESTING],
  [getPdfTestPromptPath(), 'Yes', PdfActionTypes.START_PDF_TESTING],
  [getPdfTestPreparingPath(), 'Cancel', PdfActionTypes.PDF_PREPARATION_CANCELLED],
  [getPdfTestErrorPath(), 'Cancel', PdfActionTypes.PDF_PREPARATION_CANCELLED],
])('a PDF has been downloaded: %s, %s', async (path, answer, type) => {
  const { asked, main } = await ask(path);
  await click(answer);
  // An exact comparison: one request, and no field with a value besides the type.
  await vi.waitFor(() => expect(asked.mock.calls).toEqual([[{ type }]]));
  // Only cancelling leaves a message behind; for "Yes" and "No" it has to be undefined.
  const message = main.getState().replay.replayResponse?.message;
  expect(message).toBe(answer === 'Cancel' ? 'Aborted preparing the PDF' : undefined);
});

test('a PDF that could not be fetched is dropped into the window', async () => {
  const { asked, place } = await ask(getPdfTestErrorPath());
  // The button shows that the screen has loaded and the drop zone exists.
  await control('Cancel');
  const dataTransfer = new DataTransfer();
  dataTransfer.items.add(new File(['%PDF'], 'invoice.pdf', { type: 'application/pdf' }));
  // Dropped on the picture and not on the zone itself; the event has to bubble up to the handler.
  place.querySelector('main img')!.dispatchEvent(new DragEvent('drop', { bubbles: true, dataTransfer }));
  // The address holds the content itself: "%PDF" gives "JVBERg==" in base64, after the type that
  // the file was created with.
  const address = `data:application/pdf;base64,${btoa('%PDF')}`;
  await vi.waitFor(() => expect(asked.mock.calls).toMatchObject([[{ name: 'invoice.pdf', address }]]));
});

test('the steps come back when the window of the variables is closed', async () => {
  const { place, tell } = await ask(getVariablesViewInProgressPath());
  // Waits for the screen first, as a message told earlier could come before anything listens for
  // it.
  await control('Show the window');
  tell(SECONDARY_WINDOW_CLOSED, 'preview');
  tell(SECONDARY_WINDOW_CLOSED, 'variables');
  await vi.waitFor(() => expect(readList(place)).toBe('| b'));
});
