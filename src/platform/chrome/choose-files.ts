import type { FrameLink } from './frame-link.ts';

/** Shows the system's own dialog. A page learns only the files' names, but the browser knows where they lie. */
export async function chooseFiles(link: FrameLink, isMultiple: boolean): Promise<string[] | undefined> {
  const { session, objectId } = await link.handle(`(${askForFiles})(${isMultiple})`, true);
  const { result } = await session.send('Runtime.getProperties', { objectId, ownProperties: true });
  const files = result.filter(({ name, value }) => /^\d+$/.test(name) && value?.objectId);
  const paths = await Promise.all(
    files.map(
      async ({ value }) => (await session.send('DOM.getFileInfo', { objectId: value!.objectId! })).path,
    ),
  );
  return paths.length ? paths : undefined;
}

function askForFiles(isMultiple: boolean): Promise<File[]> {
  const input = document.createElement('input');
  Object.assign(input, { type: 'file', multiple: isMultiple, hidden: true });
  // The browser may throw away what stands nowhere, and then nobody hears of the choice.
  document.documentElement.append(input);
  return new Promise<File[]>(resolve => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]));
    input.addEventListener('cancel', () => resolve([]));
    input.click();
  }).finally(() => input.remove());
}
