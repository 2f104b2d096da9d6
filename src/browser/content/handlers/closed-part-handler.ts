import { membersOf } from '../../../model/page/dom/index.ts';
import { getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { ContentEventHandler, tellOfFault } from './content-event-handler.ts';

/** What a page does with a press begins by then. */
const longestAnswerMs = 1000;
const why = 'It was done in a closed part of it.';

/**
 * Components that come closed with the page show nobody what is chosen in them, and the browser's own players not even that
 * somebody presses their buttons. What is written there are keys.
 */
export class ClosedPartHandler extends ContentEventHandler {
  private heardAt = Number.NEGATIVE_INFINITY;

  constructor(store: ContentStore) {
    super('input', 'Closed Part Handler', store);
    for (const type of ['pointerdown', 'keydown'] as const)
      this.listenTo(type, () => {
        this.heardAt = performance.now();
      });
    for (const type of ['play', 'pause', 'seeking', 'volumechange'] as const)
      this.listenTo(type, event => this.handlePlayer(event));
  }

  override handle(event: Event): void {
    const field = getEventPath(event)[0] as HTMLElement;
    const isSeen = event instanceof InputEvent || membersOf(field).matches('input, select, textarea');
    if (!isSeen && event.isTrusted && this.isListening()) tellOfFault(why);
  }

  private handlePlayer(event: Event): void {
    const player = getEventPath(event)[0] as HTMLMediaElement;
    const isByHand = player.matches('[controls]:is(:hover, :focus)') && navigator.userActivation.isActive;
    const isAnswer = performance.now() - this.heardAt < longestAnswerMs;
    if (isByHand && !isAnswer && !player.ended && this.isListening()) tellOfFault(why);
  }
}
