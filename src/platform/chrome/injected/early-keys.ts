import type { WindowTools } from './overlay.ts';

/**
 * Whoever opens a window or a form types at once, when no field is there yet. Text that nothing takes is kept from then
 * on, and goes into the first field that gets the focus by itself, in whatever window that is. Runs in every page.
 */
export function keepEarlyKeys({ tell, hear }: Pick<WindowTools, 'tell' | 'hear'>): void {
  /** So long after it, a press may still open something, and a field may still come. */
  const openingMs = 1_500;
  const formMs = 3_000;
  const windowMs = 10_000;
  /** Somebody has opened the document itself. */
  let opensUntil = performance.now() + formMs;
  let keptUntil = 0;
  let isPointing = false;
  /** Where the focus was when the first key was kept: it may come back to it, and still not be meant. */
  let left: Element | null = null;
  /** What was typed while the field waits for what came before. */
  let typed: string[] | undefined;

  const isField = (element: Element | null): element is HTMLElement =>
    element instanceof HTMLElement &&
    (element.isContentEditable ||
      element.matches(
        'textarea:read-write, input:read-write:not([type=checkbox], [type=radio], [type=button], [type=submit], [aria-hidden=true])',
      ));
  const takesLetters = (element: Element | null) =>
    isField(element) || element?.closest('iframe, select, [role=menu], [role=listbox]');
  const isCommand = ({ ctrlKey, altKey, metaKey }: KeyboardEvent) => ctrlKey || altKey || metaKey;
  const press = () => {
    opensUntil = performance.now() + openingMs;
    keptUntil = 0;
  };
  const keep = (longestMs = formMs) => {
    if (performance.now() > keptUntil) left = document.hasFocus() ? document.activeElement : null;
    keptUntil = performance.now() + longestMs;
  };

  const write = (key: string) => {
    const field = document.activeElement;
    if (key === 'Backspace') document.execCommand('delete');
    else if (key !== 'Enter' || !(field instanceof HTMLInputElement))
      document.execCommand('insertText', false, key === 'Enter' ? '\n' : key);
    else {
      const event = new KeyboardEvent('keydown', { key, code: key, bubbles: true, cancelable: true });
      if (field.dispatchEvent(event)) field.form?.requestSubmit();
    }
  };

  const hold = (event: KeyboardEvent) => {
    const { key } = event;
    if (!event.isTrusted || event.isComposing || /^(Shift|Control|Alt|Meta|AltGraph)$/.test(key)) return;
    const isText = !isCommand(event) && (key.length === 1 || key === 'Backspace' || key === 'Enter');
    if (isText && performance.now() < keptUntil) {
      event.preventDefault();
      event.stopImmediatePropagation();
      if (typed) typed.push(key);
      else tell('early-key', key);
    } else if (isCommand(event) || key === 'Enter') press();
    else if (!isText || isField(document.activeElement)) opensUntil = keptUntil = 0;
  };
  const keepWhatIsLost = (event: KeyboardEvent) => {
    const isLetter = event.key.length === 1 && event.key !== ' ' && !isCommand(event);
    if (!isLetter || !event.isTrusted || event.defaultPrevented || performance.now() > opensUntil) return;
    if (takesLetters(document.activeElement)) return;
    keep();
    tell('early-key', event.key);
  };
  const take = ({ target }: FocusEvent) => {
    const now = performance.now();
    if (typed || isPointing || target === left || (now > opensUntil && now > keptUntil)) return;
    // A question has come, and no field.
    if (target instanceof HTMLButtonElement) keptUntil = 0;
    if (!isField(target as Element)) return;
    keep();
    typed = [];
    tell('takes-keys');
  };

  addEventListener('keydown', hold, true);
  addEventListener('keydown', keepWhatIsLost);
  addEventListener('focusin', take, true);
  addEventListener(
    'pointerdown',
    () => {
      isPointing = true;
      press();
    },
    true,
  );
  for (const end of ['pointerup', 'pointercancel']) {
    addEventListener(
      end,
      () => {
        isPointing = false;
      },
      true,
    );
  }
  hear('early-keys', (before: string[]) => {
    const keys = [...before, ...(typed ?? [])];
    typed = undefined;
    opensUntil = keptUntil = 0;
    for (const key of keys) write(key);
  });
  // Whoever has asked for it types for it, wherever the focus still is.
  hear('window-comes', () => {
    if (performance.now() < opensUntil) keep(windowMs);
  });
  hear('keys-are-free', () => {
    keptUntil = 0;
  });
}
