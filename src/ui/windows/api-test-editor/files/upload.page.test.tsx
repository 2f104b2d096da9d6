import { expect, test, vi } from 'vitest';
import { faults } from '../../../../../test/page/faults.ts';
import { click, control, resizeWindow } from '../../../../../test/page/person.ts';
import { show } from '../../../../../test/page/show.tsx';
import type { StagedFile } from '../../../../api-tests/files/staged-file.ts';
import { DocumentStore } from '../document/document-store.ts';
import { DocumentContext } from '../document/use-document.ts';
import { flow, step, testOf } from '../testing/sample-test.ts';
import { ApiTestFileContext } from './file-context.ts';
import { UploadFilesDialog } from './upload-files-dialog.tsx';

const file = (name: string): StagedFile => ({
  name,
  path: `/home/${name}`,
  content_type: 'text/plain',
  file_size: 2048,
});

/** Two steps send a file, and one has none yet. */
async function openDialog() {
  await resizeWindow(1280, 820);
  const asked: { name: string; signal: AbortSignal; answer: PromiseWithResolvers<{ id: string }> }[] = [];
  const sends = ({ name, path }: StagedFile) =>
    step({ name, request: { body: { mode: 'file', file: { src: path } } } });
  // Staged as b, a, although the second test expects a.txt to be asked for first: the upload order
  // is not the staging order.
  const files = [file('b.txt'), file('a.txt')];
  // A file body without a file, which keeps Continue disabled even after both uploads have
  // succeeded.
  const undecided = step({ name: 'c', request: { body: { mode: 'file' } } });
  const store = new DocumentStore(testOf([flow({}, ...files.map(sends), undecided)]));
  const complete = vi.fn();
  const surroundings = {
    stagedFiles: files,
    // The staged list stays as given, since the dialog's progress comes from its own queue.
    setStagedFiles: () => {},
    refreshFileUploads: () => {},
    uploadFile: ({ name }: StagedFile, signal: AbortSignal) => {
      const answer = Promise.withResolvers<{ id: string }>();
      asked.push({ name, signal, answer });
      return answer.promise;
    },
  };
  await show(
    <DocumentContext value={store}>
      <ApiTestFileContext value={surroundings as never}>
        <UploadFilesDialog onComplete={complete} onClose={() => {}} />
      </ApiTestFileContext>
    </DocumentContext>,
  );
  return { asked, store, complete };
}

test('an upload ends with its dialog', async () => {
  const { asked } = await openDialog();
  await expect.poll(() => asked.length).toBe(1);
  await click('Close dialog');
  expect(asked[0]!.signal.aborted).toBe(true);
  // The rejection arrives after the close, as that of an aborted request would. Waiting a frame
  // gives a wrongly raised notice the time to appear.
  asked[0]!.answer.reject(new Error('This operation was aborted'));
  await new Promise(requestAnimationFrame);
  expect(document.body.textContent).not.toContain('aborted');
});

test('files are uploaded one by one, those that fail are tried again, and the steps name them in the store', async () => {
  const { asked, store, complete } = await openDialog();
  const names = () => asked.map(({ name }) => name);
  const isReady = async () => !((await control('Continue')) as HTMLButtonElement).disabled;
  await expect.poll(names).toEqual(['a.txt']);
  asked[0]!.answer.reject(new Error('No room is left'));
  // A failure does not hold up the queue: b.txt still gets its turn.
  await expect.poll(names).toEqual(['a.txt', 'b.txt']);
  asked[1]!.answer.resolve({ id: 'stored b' });
  await expect
    .poll(() => document.querySelector('[aria-label="An error occurred: No room is left"]'))
    .not.toBeNull();
  expect(await isReady()).toBe(false);
  expect(await faults()).toEqual([]);
  await click('Retry');
  // Only the failed file is sent again.
  await expect.poll(names).toEqual(['a.txt', 'b.txt', 'a.txt']);
  asked[2]!.answer.resolve({ id: 'stored a' });
  await expect.poll(() => document.body.textContent).toContain('no file to send yet: 3.');
  expect(await isReady()).toBe(false);
  const flowId = Object.keys(store.document.flows)[0]!;
  // Index 2 is the step without a file. With the mode "none" it needs no upload, and nothing else
  // is left open.
  store.write(['flows', flowId, 'api_steps', 'item', 2, 'request', 'body', 'mode'], 'none');
  await expect.poll(isReady).toBe(true);
  await click('Continue');
  expect(complete).toHaveBeenCalled();
  const [{ api_steps }] = Object.values(store.document.flows) as [(typeof store.document.flows)[string]];
  // The steps keep their own order, b before a, so the ids are compared in that order and not in
  // the order of the uploads.
  expect(api_steps!.item!.slice(0, 2).map(({ request }) => request!.body!.file)).toMatchObject([
    { vornFile: { id: 'stored b' } },
    { vornFile: { id: 'stored a' } },
  ]);
});
