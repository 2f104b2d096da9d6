/*
 * Checks which actions the download thunks send, and in which order, against a dispatch that
 * merely collects them. No store runs, so this works only as long as the thunks dispatch plain
 * actions and leave the state alone.
 */
import { expect, test } from 'vitest';
import type { Dispatch, StoreAction } from '../action.ts';
import { cancelDownloadStep, editDownloadStep, saveDownloadStep } from './downloads.ts';

test('the form of a download opens at its step, and leaves to the step list', async () => {
  const sent: StoreAction[] = [];
  const dispatch = ((action: StoreAction) => sent.push(action)) as unknown as Dispatch;
  const getState = () => {
    throw new Error('None of these reads the state.');
  };
  // Each action is reduced below to its path, else its item, index or type, so one edit shows up
  // as a path followed by a type.
  editDownloadStep([2, 0])(dispatch, getState);
  // Without the wait, the cancel actions would land before the save's own navigation and the
  // expected order would break.
  await saveDownloadStep({ assertions: [] }, [2, 0], 'download')(dispatch, getState);
  cancelDownloadStep()(dispatch, getState);
  expect(
    sent.map(({ type, navigationRequest, item, index }) => navigationRequest?.path ?? item ?? index ?? type),
  ).toEqual([
    '/trainer/download/edit/2.0',
    'EDIT_DOWNLOAD_STEP',
    { action: 'save', listener: 'download', downloadForm: { assertions: [] } },
    '/trainer',
    'SAVE_DOWNLOAD_STEP',
    '/trainer',
    'CANCEL_DOWNLOAD_STEP',
  ]);
});
