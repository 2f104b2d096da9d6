import {
  addToPage,
  createOverlayElement,
  insertStyleSheet,
  KEY_BLOCKER_ID,
  OverlayClass,
} from '../overlay/parts.ts';
import { leadsAway } from './keypress-event-handler.ts';
import { isTopFrame } from './overlay-handler.ts';

/** Dims the page while the guided tour goes on in the trainer window, and keeps the user from leaving it by a key. */
export class WalkthroughKeyBlocker {
  private overlay: HTMLElement | undefined;

  register(): void {
    if (this.overlay) return;
    this.overlay = createOverlayElement('div', OverlayClass.KEY_BLOCKER);
    this.overlay.id = KEY_BLOCKER_ID;
    // The page around a frame is dimmed with everything in it.
    if (!isTopFrame()) this.overlay.style.setProperty('visibility', 'hidden');
    insertStyleSheet(this.overlay);
    addToPage(this.overlay);
    document.addEventListener('keydown', this.blockBreakingKeypressEvents, true);
  }

  unregister(): void {
    if (!this.overlay) return;
    document.removeEventListener('keydown', this.blockBreakingKeypressEvents, true);
    this.overlay.remove();
    this.overlay = undefined;
  }

  blockBreakingKeypressEvents = (event: KeyboardEvent): void => {
    if (!leadsAway(event)) return;
    event.preventDefault();
    event.stopPropagation();
  };
}
