import { ElementFullSelectorCache } from '../../find/index.ts';
import type { ReleaseElsewhere } from '../../trainer/store/apis/content-actions.ts';
import type { ContentStore } from './content-store.ts';
import { deedPauses } from './deed-pauses.ts';
import { EnteredComponents } from './entered-components.ts';
import { ClosedPartHandler } from './handlers/closed-part-handler.ts';
import { ContentEventHandler } from './handlers/content-event-handler.ts';
import { DropFromFrameHandler } from './handlers/drop-from-frame-handler.ts';
import { DroppedFilesHandler } from './handlers/dropped-files-handler.ts';
import { EditorEventHandler } from './handlers/editor-event-handler.ts';
import { FileInputEventHandler } from './handlers/file-input-event-handler.ts';
import { FileWindowHandler } from './handlers/file-window-handler.ts';
import { GestureHandler } from './handlers/gesture-handler.ts';
import { HistoryHandler } from './handlers/history-handler.ts';
import { InputEventHandler } from './handlers/input-event-handler.ts';
import { KeypressEventHandler } from './handlers/keypress-event-handler.ts';
import { MouseClickEventHandler } from './handlers/mouse-click-event-handler.ts';
import { MouseHoverEventHandler } from './handlers/mouse-hover-event-handler.ts';
import { PdfHandler } from './handlers/pdf-handler.ts';
import { PointerRestHandler } from './handlers/pointer-rest-handler.ts';
import { PressBesideHandler } from './handlers/press-beside-handler.ts';
import { ReleaseFromFrameHandler } from './handlers/release-from-frame-handler.ts';
import { SelectEventHandler } from './handlers/select-event-handler.ts';
import { HoverOpeners } from './hover-openers.ts';
import { pageRhythm } from './page-rhythm.ts';

/** All that listens for what a person does in the frame. The mirror decides event by event whether it counts. */
export class RecordingHandlers {
  private readonly handlers: Pick<ContentEventHandler, 'register' | 'unregister'>[];
  private isStarted = false;
  private readonly presses: MouseClickEventHandler;
  private readonly releases: ReleaseFromFrameHandler;
  /** A page that writes itself anew takes all listeners off its window; editors in frames begin like that. */
  private readonly rewritten = new MutationObserver(() => this.start());
  /** Of the document that is listened to; nothing yet while its first bytes are read. */
  private root: Element | null = null;

  constructor(store: ContentStore) {
    // Steps on one element share its selectors, whatever is done with it.
    const cache = new ElementFullSelectorCache();
    const openers = new HoverOpeners();
    const hovers = new MouseHoverEventHandler(store, cache);
    const keys = new KeypressEventHandler(hovers, store, cache);
    const texts = new InputEventHandler(keys, store, cache);
    const pressesBeside = new PressBesideHandler(hovers, store, cache);
    const presses = new MouseClickEventHandler(hovers, pressesBeside, store, cache, openers);
    keys.breaksOffDrag = () => presses.breakOff();
    this.presses = presses;
    this.releases = new ReleaseFromFrameHandler(store, cache);
    this.handlers = [
      new EnteredComponents(root => {
        pageRhythm.see(root);
        for (const handler of this.handlers)
          if (handler instanceof ContentEventHandler) handler.listenIn(root);
      }),
      pageRhythm,
      deedPauses,
      // What is pending is sent in this order.
      pressesBeside,
      new PointerRestHandler(openers, store, cache),
      presses,
      hovers,
      keys,
      texts,
      new EditorEventHandler(keys, texts, store, cache),
      new SelectEventHandler(store, cache),
      new FileInputEventHandler(store, cache),
      new ClosedPartHandler(store),
      new DroppedFilesHandler(store, cache),
      new DropFromFrameHandler(store, cache),
      this.releases,
      new PdfHandler(store),
      new GestureHandler(store, pressed => presses.shouldIgnoreClickOn(pressed)),
      new HistoryHandler(store),
      new FileWindowHandler(store),
    ];
  }

  /** Again where it has started already, since a window that has just opened may get another document. */
  start(): void {
    // The browser's word that an address did not open, with buttons of its own.
    if (location.protocol === 'chrome-error:') return;
    if (this.isStarted && this.root === document.documentElement) return;
    this.stop();
    this.isStarted = true;
    this.root = document.documentElement;
    for (const handler of this.handlers) handler.register();
    this.rewritten.observe(document, { childList: true });
  }

  /** Another frame has heard of the release. */
  endPress(release: ReleaseElsewhere): void {
    this.presses.endElsewhere(release);
  }

  /** It may have been over this frame. */
  takeRelease(release: ReleaseElsewhere): void {
    this.releases.take(release);
  }

  stop(): void {
    if (!this.isStarted) return;
    this.isStarted = false;
    this.rewritten.disconnect();
    for (const handler of this.handlers) handler.unregister();
  }
}
