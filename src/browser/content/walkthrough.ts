/*
 * Applies walkthrough states that arrive as JSON text. A state in progress goes into the store,
 * and the page with the id `initial` then also sets the key blocker by the active context, starts
 * picking if asked, and relays the guide's window messages to the main process. `end` releases the
 * blocker and the selection, but the message listener stays.
 */
import {
  PENDO_TO_SHELL_MESSAGE_TYPE,
  RELAYED_WALKTHROUGH_MESSAGES,
  WALKTHROUGH_RELAY_ACTION,
} from '../../trainer/store/apis/walkthrough-vocabulary.ts';
import type { ActiveWalkthroughContext, WalkthroughState } from '../../trainer/store/slices/walkthrough.ts';
import type { ContentStore } from './content-store.ts';
import { WalkthroughKeyBlocker } from './handlers/walkthrough-key-blocker.ts';
import type { SelectionMode } from './selection-mode.ts';
import { sendToMain } from './send-to-main.ts';

/** The page's part in a guided tour of a new user. Only the session's first page takes part. */
export class Walkthrough {
  /**
   * Made on first need and kept, so later states switch the same instance on and off.
   */
  private keyBlocker: WalkthroughKeyBlocker | undefined;

  constructor(
    private readonly store: ContentStore,
    private readonly selectionMode: SelectionMode,
  ) {}

  handleWalkthroughStateUpdate(text: unknown): void {
    if (typeof text !== 'string') return;
    try {
      this.apply(JSON.parse(text));
    } catch (error) {
      throw new Error('Issue configuring guided walkthrough', { cause: error });
    }
  }

  private apply(state: WalkthroughState & { shouldDisplaySelectionOverlay?: boolean }): void {
    // A state not in progress is ignored, even by the store; `end` is what clears it.
    if (!state.isInProgress) return;
    this.store.setWalkthroughState(state);
    if (window.__vornFrameInfo?.pageId !== 'initial') return;
    if (state.isReplaying) {
      // The blocker would lie in the way of every click.
      this.keyBlocker?.unregister();
      return;
    }
    const applyContext = () => {
      const inBrowser: `${ActiveWalkthroughContext}` = 'BROWSER';
      if (state.activeContext === inBrowser) this.keyBlocker?.unregister();
      else {
        this.keyBlocker ??= new WalkthroughKeyBlocker();
        this.keyBlocker.register();
      }
      if (state.shouldDisplaySelectionOverlay) this.selectionMode.pick({ mode: 'walkthrough' });
    };
    if (document.readyState === 'loading') {
      // Only the first change of the ready state counts; without `once` the context would be
      // applied again at the next one.
      document.addEventListener('readystatechange', applyContext, { once: true });
    } else applyContext();
    relayGuideMessages();
  }

  end(): void {
    this.keyBlocker?.unregister();
    this.selectionMode.end();
    this.store.setWalkthroughState({ isInProgress: false });
  }
}

/** Once for each frame. */
function relayGuideMessages(): void {
  // States arrive repeatedly, and a listener for each would relay every message several times.
  if (window.__vornWalkthroughConfigured) return;
  window.addEventListener(
    'message',
    event => {
      const { data, origin } = event;
      if (data?.messageType !== PENDO_TO_SHELL_MESSAGE_TYPE || origin !== window.__vornWalkthroughOrigin)
        return;
      // A guide message stops here even when it is not one to relay, so window listeners added
      // later do not get it.
      event.stopImmediatePropagation();
      if (RELAYED_WALKTHROUGH_MESSAGES.includes(data.payload?.message)) {
        // `action` follows the spread, so a field of that name in the payload cannot replace it.
        sendToMain({ ...data.payload, action: WALKTHROUGH_RELAY_ACTION });
      }
    },
    true,
  );
  window.__vornWalkthroughConfigured = true;
}
