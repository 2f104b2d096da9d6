import type { ChannelArguments } from '../bridge-transport.ts';
import type { DesktopWindow, OpenDialogOptions } from '../desktop.ts';
import type { ChromeWindow } from './chrome-window.ts';
import { createFolder, listFolders } from './folders.ts';
import type { DrawnBox } from './injected/message-box.ts';

/** The questions that lie over a window. One that closes with its window is answered as if it was dismissed. */
export class WindowDialogs {
  private readonly window: ChromeWindow;
  private readonly boxes = new Map<number, (button: number) => void>();
  private choice: ((path: string | undefined) => void) | undefined;
  private lastBox = 0;
  private question: DesktopWindow | undefined;

  constructor(window: ChromeWindow) {
    this.window = window;
  }

  messageBox(box: Omit<DrawnBox, 'id'>, signal?: AbortSignal): Promise<number> {
    const id = ++this.lastBox;
    return new Promise(resolve => {
      this.boxes.set(id, resolve);
      this.window.on('closed', () => resolve(box.cancelId));
      this.show('message-box', { ...box, id });
      signal?.addEventListener('abort', () => {
        if (this.boxes.has(id) && !this.window.isDestroyed())
          this.window.whenReady(() => this.window.link.instruct('message-box-over', id));
      });
    });
  }

  chooseFolder({ translations = {}, ...options }: OpenDialogOptions): Promise<string | undefined> {
    this.choice?.(undefined);
    return new Promise(resolve => {
      this.choice = resolve;
      this.window.on('closed', () => resolve(undefined));
      const { title = 'Choose a folder', buttonLabel: choose = 'Choose', properties } = options;
      const mayCreate = properties.includes('createDirectory');
      this.show('folder-dialog', { title, choose, mayCreate, translations, start: listFolders() });
    });
  }

  /** For a question that has a window of its own. */
  waitFor(question: DesktopWindow): void {
    const { link } = this.window;
    this.question = question;
    this.window.whenReady(() => link.instruct('wait', true));
    question.on('closed', () => {
      if (this.question !== question) return;
      this.question = undefined;
      if (!this.window.isDestroyed()) link.instruct('wait', false);
    });
  }

  /** Whoever comes to the window while it waits, by a press or by keyboard. */
  leadToQuestion(): void {
    this.question?.focus();
  }

  /** What the window says of them; false when it speaks of something else. */
  heard(what: string, args: ChannelArguments): boolean {
    const { link } = this.window;
    if (what === 'box-answer') {
      this.boxes.get(args[0])?.(args[1]);
      this.boxes.delete(args[0]);
    } else if (what === 'waiting-press') this.leadToQuestion();
    else if (what === 'folder-list') link.instruct('folder-listing', listFolders(args[0], args[1]));
    else if (what === 'folder-create') link.instruct('folder-listing', createFolder(args[0]));
    else if (what === 'folder-choice') this.choice?.(args[0] ?? undefined);
    else return false;
    return true;
  }

  private show(what: string, dialog: unknown): void {
    this.window.whenReady(() => this.window.link.instruct(what, dialog));
    this.window.focus();
  }
}
