interface PickerOptions {
  multiple?: boolean;
  types?: { accept?: Record<string, string | string[]> }[];
}

type Picker = (options?: PickerOptions) => Promise<FileSystemFileHandle[]>;

/**
 * Some pages ask for files by a window of the browser's that no field belongs to, and that no step could answer. They
 * are asked for through a field instead. The page may change a file that it was given: it gets a copy of its own.
 */
function pickWithFields(): void {
  const scope = window as Partial<
    Record<'showOpenFilePicker' | 'showSaveFilePicker' | 'showDirectoryPicker', Picker>
  >;
  if (!scope.showOpenFilePicker) return;

  const choose = (input: HTMLInputElement): Promise<File[]> =>
    new Promise((resolve, reject) => {
      const refusal = new DOMException('The user aborted a request.', 'AbortError');
      input.addEventListener('change', () => resolve([...(input.files ?? [])]));
      input.addEventListener('cancel', () => reject(refusal));
      input.click();
    });

  const copy = async (file: File): Promise<FileSystemFileHandle> => {
    const store = await navigator.storage.getDirectory();
    const folder = await store.getDirectoryHandle(crypto.randomUUID(), { create: true });
    const handle = await folder.getFileHandle(file.name, { create: true });
    const writable = await handle.createWritable();
    await writable.write(file);
    await writable.close();
    return handle;
  };

  scope.showOpenFilePicker = async ({ multiple = false, types = [] } = {}) => {
    // The browser would not open the field, and say nothing.
    if (!navigator.userActivation.isActive)
      throw new DOMException('Must be handling a user gesture to show a file picker.', 'SecurityError');
    const input = document.createElement('input');
    input.type = 'file';
    input.multiple = multiple;
    input.accept = types.flatMap(({ accept = {} }) => Object.entries(accept).flat(2)).join();
    return Promise.all((await choose(input)).map(copy));
  };

  // No step says where a file is to go. Whoever records is told.
  for (const name of ['showSaveFilePicker', 'showDirectoryPicker'] as const) {
    const open = scope[name];
    scope[name] = options => {
      dispatchEvent(new Event('vorn-file-window'));
      return open!.call(window, options);
    };
  }
}

/** For the page's own world, before any script of the page runs. */
export const filePickersSource = `(${pickWithFields})();`;
