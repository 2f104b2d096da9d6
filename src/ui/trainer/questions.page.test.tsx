import { expect, test, vi } from 'vitest';
import { faults } from '../../../test/page/faults.ts';
import { click, control, press, type } from '../../../test/page/person.ts';
import { named, openTrainer, readList } from '../../../test/page/trainer-window.tsx';
import { CloseSecondaryWindowMessageEnum as Close } from '../../shell/channels/local-pages.ts';
import { registerBackgroundRequest } from '../../trainer/store/background-requests.ts';
import { getNewBranchPath, trainerNavigation } from '../../trainer/store/navigation.ts';
import { SaveRequest } from '../../trainer/store/save-requests.ts';
import { deleteStep } from '../../trainer/store/slices/recording-state/actions.ts';

/** The trainer with a test that has changed, at one of its questions. */
async function ask(path: string, language = 'en') {
  const trainer = await openTrainer({ test: [named('a', 'b')], language });
  const asked = vi.fn();
  for (const type of Object.values(SaveRequest)) {
    registerBackgroundRequest(type, request => async () => asked(request));
  }
  trainer.main.dispatch(deleteStep([0]));
  trainer.main.dispatch(trainerNavigation(path));
  await vi.waitFor(() => expect(trainer.place.querySelector('#trainer-input-container')).toBeNull());
  return {
    ...trainer,
    asked,
    hasClosed: (message: Close) => trainer.sent.mock.calls.some(([sent]) => sent === message),
  };
}

const CLOSE = '/trainer/confirm-close';
const CONFLICT = '/trainer/save-conflict';

test.each([
  [CLOSE, 'en'],
  [CLOSE, 'ja'],
  [CONFLICT, 'en'],
  [CONFLICT, 'ja'],
  [getNewBranchPath(), 'en'],
  [getNewBranchPath(), 'ja'],
])('%s can be used by everybody (%s)', async (path, language) => {
  const { place } = await ask(path, language);
  await vi.waitFor(() => expect(place.querySelectorAll('main button').length).toBeGreaterThan(1));
  expect(await faults()).toEqual([]);
});

test.each([
  ['Save', [{ type: SaveRequest.B_SAVE_TRAINING, actionAfterSave: 'save-and-close' }]],
  ['Discard changes', [{ type: SaveRequest.B_CLOSE_AND_RESET_TRAINING }]],
  ['Cancel', []],
])('the trainer is closed with unsaved steps: %s', async (answer, requests) => {
  const { asked, hasClosed, place } = await ask(CLOSE);
  await click(answer);
  await vi.waitFor(() => expect(hasClosed(Close.CLOSE_CONFIRM_CLOSE_MESSAGE)).toBe(true));
  expect(place.textContent).toContain("'Test' has changes");
  expect(asked.mock.calls.flat()).toMatchObject(requests);
});

test('what somebody else has saved is overwritten only after the user has said so', async () => {
  const { asked, hasClosed } = await ask(CONFLICT);
  expect(await control('CONFIRM')).toHaveProperty('disabled', true);
  await press('Enter');
  await click((await control('CONFIRM')).closest('form')!.querySelector('[type=radio]')!);
  await click('CONFIRM');
  await vi.waitFor(() => expect(hasClosed(Close.CLOSE_SAVE_CONFLICT_MESSAGE)).toBe(true));
  expect(asked.mock.calls).toMatchObject([[{ type: SaveRequest.B_SAVE_OVER_CONFLICT }]]);
});

test('a new branch has a name of its own', async () => {
  const { asked, place } = await ask(getNewBranchPath());
  await control('Name');
  await type('master');
  await vi.waitFor(() => expect(place.textContent).toContain('There is a branch of this name already'));
  expect(await control('OK')).toHaveProperty('disabled', true);
  await type(' of sales ');
  await press('Enter');
  await vi.waitFor(() => expect(readList(place)).toBe('| b'));
  expect(asked.mock.calls).toMatchObject([[{ branchName: 'master of sales' }]]);
});
