/*
 * Lists what is in `files`, read when the app is opened, so a file that is added later appears
 * only when the app is opened again.
 */
import type { App } from './phone.ts';
import { icon, view } from './view.ts';

/** What was pushed to the phone, by path. */
export const files = new Map<string, string>();

export const filesApp: App = {
  id: 'com.example.files',
  name: 'Files',
  icon: icon('folder'),
  open() {
    // The contents are base64, and `atob` gives one character for each byte: `aGk=` counts as 2
    // bytes.
    const rows = [...files].map(([path, content]) =>
      view(
        'div',
        { class: 'row' },
        view('b', { id: 'name' }, path.split('/').at(-1)!),
        view('b', { id: 'size' }, `${atob(content).length} bytes`),
        view('span', { id: 'path' }, path),
      ),
    );
    const nothing = view('p', { id: 'nothing', class: 'soft' }, 'No files');
    return view(
      'main',
      {},
      view('header', { class: 'large' }, view('h1', {}, 'Files')),
      view('div', { class: 'scroll list' }, ...(rows.length ? rows : [nothing])),
    );
  },
};
