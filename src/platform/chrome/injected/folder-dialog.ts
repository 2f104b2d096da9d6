/*
 * Draws a dialog for choosing a folder and leaves all reading of the disk to the main process.
 * Entering a folder or creating one sends a message, and the listing that answers it redraws the
 * list through `show`. Closing the dialog reports the chosen path, or undefined when nothing was
 * chosen.
 */
import type { WindowTools } from './overlay.ts';

/** The folders in one folder, as the main process reads them. */
export interface FolderListing {
  path: string;
  folders: string[];
  /**
   * May come together with folders: those of the folder that is shown in place of the one that
   * failed.
   */
  problem?: string;
}

interface FolderDialog {
  title: string;
  choose: string;
  mayCreate: boolean;
  translations: Readonly<Record<string, string>>;
  start: FolderListing;
}

/** Chooses a folder; a browser's own dialog would read every file in it instead. Runs in the window's own page. */
export function openFolderDialogs({ tell, hear, openOverlay }: WindowTools): void {
  // Each dialog puts its own function here, so the one listener for listings serves whichever was
  // opened last. Before the first dialog a listing does nothing.
  let show: (listing: FolderListing) => void = () => {};

  hear('folder-listing', (listing: FolderListing) => show(listing));
  hear('folder-dialog', ({ title, choose, mayCreate, translations, start }: FolderDialog) => {
    const say = (english: string) => translations[english] ?? english;
    const dialog = document.createElement('section');
    dialog.className = 'box folders';
    dialog.setAttribute('role', 'dialog');
    dialog.setAttribute('aria-modal', 'true');
    dialog.setAttribute('aria-labelledby', 'folders-title');
    // The markup is fixed. Titles, translations and folder names are set as text afterwards, so
    // that nothing in them is read as HTML.
    dialog.innerHTML = `
      <h1 id="folders-title"></h1>
      <input aria-labelledby="folders-title" spellcheck="false">
      <div role="listbox" tabindex="0" aria-labelledby="folders-title"></div>
      <p class="wrong" role="status"></p>
      <div class="buttons"><button class="new"></button><button class="cancel"></button><button class="main"></button></div>`;
    const part = <T extends HTMLElement>(selector: string) => dialog.querySelector<T>(selector)!;
    const [path, list, problem] = [part<HTMLInputElement>('input'), part('[role=listbox]'), part('.wrong')];
    part('h1').textContent = say(title);
    part('.main').textContent = say(choose);
    part('.new').textContent = say('New folder');
    part('.cancel').textContent = say('Cancel');
    part('.new').hidden = !mayCreate;
    let current = start;
    // Set by the main button alone; cancelling or pressing Escape leaves it undefined.
    let answer: string | undefined;

    // Past either end of the list there is no neighbour, and the selection stays where it is.
    const select = (option: Element | null | undefined) => {
      if (!option) return;
      for (const other of list.children) other.setAttribute('aria-selected', String(other === option));
      option.scrollIntoView({ block: 'nearest' });
    };
    // The name goes out with the folder last listed, not with what stands in the path field; '..'
    // leads to the parent.
    const enter = (name: string) => tell('folder-list', current.path, name);
    show = listing => {
      current = listing;
      path.value = listing.path;
      problem.textContent = say(listing.problem ?? '');
      list.replaceChildren(
        ...['..', ...listing.folders].map(name => {
          const option = document.createElement('div');
          option.setAttribute('role', 'option');
          option.textContent = name;
          option.addEventListener('click', () => select(option));
          option.addEventListener('dblclick', () => enter(name));
          return option;
        }),
      );
      // The first entry is '..', so index 1 is the first real folder. In an empty folder '..'
      // itself is selected.
      select(list.children[listing.folders.length ? 1 : 0]);
    };
    show(start);

    list.addEventListener('keydown', event => {
      const selected = list.querySelector('[aria-selected=true]');
      const next: Record<string, () => void> = {
        ArrowDown: () => select(selected?.nextElementSibling),
        ArrowUp: () => select(selected?.previousElementSibling),
        ArrowRight: () => selected && enter(selected.textContent),
        Enter: () => selected && enter(selected.textContent),
        ArrowLeft: () => enter('..'),
        Backspace: () => enter('..'),
      };
      // Other keys keep what they do by default, Tab among them.
      if (!next[event.key]) return;
      event.preventDefault();
      next[event.key]!();
    });
    path.addEventListener('keydown', event => {
      if (event.key === 'Enter') enter(path.value);
    });
    part('.new').addEventListener('click', () => tell('folder-create', path.value));
    part('.cancel').addEventListener('click', () => close());
    part('.main').addEventListener('click', () => {
      // The path field counts, not the selected option: a folder that is merely highlighted has to
      // be entered before it can be chosen.
      answer = path.value;
      close();
    });
    dialog.addEventListener('keydown', event => event.key === 'Escape' && close());
    // `answer` is read when the callback runs, so the main button must set it before it closes.
    const close = openOverlay(dialog, 'shade', () => tell('folder-choice', answer));
    // The arrow keys work at once, as they are heard on the list and not on the whole dialog.
    list.focus();
  });
}
