import type { WindowTools } from './overlay.ts';

export interface DrawnBox {
  id: number;
  type: 'none' | 'info' | 'question' | 'warning' | 'error';
  heading: string;
  paragraphs: string[];
  buttons: string[];
  defaultId: number;
  cancelId: number;
}

/** Message boxes over the whole window, one after another. Runs in the window's own page. */
export function openMessageBoxes({ tell, hear, openOverlay }: WindowTools): void {
  const signs: Record<string, string> = { info: 'i', question: '?', warning: '!', error: '!' };
  const waiting: DrawnBox[] = [];
  let isOpen = false;
  let shown: { id: number; close(): void } | undefined;

  const element = <Tag extends keyof HTMLElementTagNameMap>(tag: Tag, text = '', className = '') =>
    Object.assign(document.createElement(tag), { textContent: text, className });

  const next = () => {
    const box = waiting.shift();
    isOpen = Boolean(box);
    shown = undefined;
    if (!box) return;
    const dialog = element('section', '', 'box');
    dialog.setAttribute('role', 'alertdialog');
    dialog.setAttribute('aria-modal', 'true');
    const says = element('div', '', 'says');
    const text = element('div', '', 'text');
    const heading = element('h1', box.heading);
    heading.id = `box-${box.id}`;
    text.id = `box-text-${box.id}`;
    dialog.setAttribute('aria-labelledby', heading.id);
    dialog.setAttribute('aria-describedby', text.id);
    text.append(heading, ...box.paragraphs.map(paragraph => element('p', paragraph)));
    if (signs[box.type]) says.append(element('div', signs[box.type], `kind ${box.type}`));
    says.append(text);

    let answer = box.cancelId;
    const buttons = box.buttons.map((label, at) => {
      const button = element('button', label, at === box.defaultId ? 'main' : '');
      button.addEventListener('click', () => {
        answer = at;
        close();
      });
      return button;
    });
    const row = element('div', '', 'buttons');
    row.append(...buttons);
    dialog.append(says, row);
    const close = openOverlay(dialog, 'shade', () => {
      tell('box-answer', box.id, answer);
      next();
    });
    shown = { id: box.id, close };
    dialog.addEventListener('keydown', event => {
      const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
      const at = buttons.indexOf(document.activeElement as HTMLButtonElement);
      if (event.key === 'Escape') close();
      else if (step && at >= 0) buttons.at((at + step) % buttons.length)?.focus();
    });
    (buttons[box.defaultId] ?? buttons[0])?.focus();
  };

  hear('message-box', (box: DrawnBox) => {
    waiting.push(box);
    if (!isOpen) next();
  });
  hear('message-box-over', (id: number) => {
    const at = waiting.findIndex(box => box.id === id);
    if (shown?.id === id) shown.close();
    else if (at >= 0) tell('box-answer', id, waiting.splice(at, 1)[0]!.cancelId);
  });
}
