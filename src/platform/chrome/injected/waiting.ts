import type { WindowTools } from './overlay.ts';

/** Covers the window while a question in another one is open. Runs in the window's own page. */
export function coverWhileWaiting({ tell, hear, openOverlay }: WindowTools): void {
  let uncover: (() => void) | undefined;
  hear('wait', (isWaiting: boolean) => {
    uncover?.();
    uncover = undefined;
    if (!isWaiting) return;
    const cover = document.createElement('div');
    cover.tabIndex = 0;
    cover.style.cssText = 'place-self: stretch; outline: none';
    cover.addEventListener('pointerdown', () => tell('waiting-press'));
    uncover = openOverlay(cover, 'shade', () => {});
    cover.focus();
  });
}
