import type { ChannelArguments } from '../../bridge-transport.ts';
/** What the parts of a window's own page work with. */
export interface WindowTools {
  tell(what: string, ...args: unknown[]): void;
  hear(what: string, listener: (...args: ChannelArguments) => void): void;
  openOverlay: typeof openOverlay;
}

/**
 * Puts something over the whole window and gives the focus back when it goes. A modal dialog of the browser would
 * make the pages beneath forget where their focus was.
 */
export function openOverlay(content: HTMLElement, className: string, closed: () => void): () => void {
  const overlay = document.createElement('div');
  const active = document.activeElement;
  if (active instanceof HTMLIFrameElement) {
    for (const frame of document.querySelectorAll('iframe'))
      frame.toggleAttribute('data-focused', frame === active);
  }
  overlay.className = `overlay ${className}`;
  overlay.append(content);
  overlay.addEventListener('keydown', event => {
    if (event.key !== 'Tab') return;
    const stops = [...overlay.querySelectorAll<HTMLElement>('button, input, [tabindex="0"]')];
    const reachable = stops.filter(stop => stop.offsetParent && !stop.matches(':disabled'));
    const at = reachable.indexOf(document.activeElement as HTMLElement);
    event.preventDefault();
    reachable.at((at + (event.shiftKey ? -1 : 1)) % reachable.length)?.focus();
  });
  // Neither a press beside the controls nor a page beneath takes the keys from them.
  overlay.addEventListener('focusout', ({ target }) =>
    setTimeout(() => {
      const isInFront = [...document.querySelectorAll('.overlay')].at(-1) === overlay;
      if (isInFront && !overlay.contains(document.activeElement)) (target as HTMLElement).focus();
    }),
  );
  document.body.append(overlay);
  return () => {
    if (!overlay.isConnected) return;
    overlay.remove();
    closed();
    if (!document.querySelector('.overlay')) document.querySelector<HTMLElement>('[data-focused]')?.focus();
  };
}
