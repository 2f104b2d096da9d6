/*
 * Draws the phone's keyboard and types with it into whichever field has the focus. A click on a
 * text field shows it, and it hides once the focus has settled on something else. No field is
 * stored: keys act on the document's active element. One instance is shared, and it reacts to the
 * page only after listen.
 */
import { view } from './view.ts';
import { isIos } from './widgets.ts';

const letters = ['qwertyuiop', 'asdfghjkl', 'zxcvbnm'];
const digits = ['123', '456', '789', '0.'];

type Field = HTMLInputElement | HTMLTextAreaElement;

const typesText = (element: Element | null): element is Field =>
  element instanceof HTMLTextAreaElement ||
  (element instanceof HTMLInputElement && !['checkbox', 'radio', 'button'].includes(element.type));

/** Comes up when a field of the app gets a finger, and takes its place from the app. */
class Keyboard {
  private readonly panel = document.querySelector<HTMLElement>('#keyboard')!;
  /** Phones of iOS offer words above the keys. */
  private readonly words = document.querySelector<HTMLElement>('#SystemInputAssistantView')!;

  get isShown(): boolean {
    return !this.panel.hidden;
  }

  listen(): void {
    // On a press, the field would lose the focus.
    this.panel.addEventListener('pointerdown', event => event.preventDefault());
    // Moving the focus is the default action of mousedown.
    this.panel.addEventListener('mousedown', event => event.preventDefault());
    document.addEventListener('click', ({ target }) => {
      if (typesText(target as Element)) this.show();
    });
    document.addEventListener('focusout', () => {
      // During focusout the next field is not active yet. The wait lets a move from one field to
      // another keep the keyboard.
      setTimeout(() => {
        if (!typesText(document.activeElement)) this.hide();
      });
    });
  }

  show(): void {
    const field = document.activeElement;
    if (!typesText(field)) return;
    // Keys are built anew at each call, since the next field may want digits instead of letters.
    const rows = field.inputMode === 'decimal' || field.inputMode === 'numeric' ? digits : letters;
    const size = rows === digits ? 'digits' : undefined;
    const keys = rows.map(row => view('div', { class: size }, ...[...row].map(key => this.key(key, key))));
    const last = view('div', {}, this.key('space', ' '), this.key('⌫', ''), this.key('↵', '\n'));
    this.panel.replaceChildren(...keys, last);
    this.panel.hidden = false;
    this.words.hidden = !isIos;
    field.scrollIntoView({ block: 'nearest' });
  }

  hide(): void {
    this.panel.hidden = true;
    this.words.hidden = true;
  }

  private key(label: string, text: string): HTMLElement {
    // Editing commands change the text at the cursor and fire input events, which setting the
    // value would not do.
    const type = () => {
      if (!text) document.execCommand('delete');
      else if (text !== '\n') document.execCommand('insertText', false, text);
      else submit(document.activeElement);
    };
    return view('span', { click: type }, label);
  }
}

/**
 * Unlike submit, requestSubmit validates the form and fires its submit event. A field without a
 * form does nothing.
 */
function submit(field: Element | null): void {
  if (field instanceof HTMLTextAreaElement) document.execCommand('insertText', false, '\n');
  else field?.closest('form')?.requestSubmit();
}

export const keyboard = new Keyboard();
