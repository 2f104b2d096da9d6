/*
 * Runs the life of a guided tour in the trainer window, from waiting for the guides to taking them
 * away. A concrete tour supplies the flags, the listeners and the first step. Constructing one
 * puts its configuration into the store and starts a timeout; `listen` then routes channel
 * messages to the handlers, which set flags until the first step can be shown. Completion,
 * cancelling, a closed window and failure all pass through `handleTeardown`. The module-level
 * `stopListening` is shared between tours and belongs to the one that listened last, so `listen`
 * has to run before a tour can be torn down properly.
 */
import { messageOf, RollbarUtil } from '../../model/page/index.ts';
import { OpenSecondaryWindowMessageEnum } from '../../shell/channels/local-pages.ts';
import type { I18nMessage } from '../../shell/channels/texts.ts';
import { desktop } from '../../shell/desktop.ts';
import { openSecondaryWindowFor } from '../../shell/windows/secondary-windows.ts';
import { trainingContext } from '../../trainer/host/training-context.ts';
import { TEARDOWN_WALKTHROUGH_MESSAGE } from '../../trainer/store/apis/content-actions.ts';
import { getRootPath, trainerNavigation } from '../../trainer/store/navigation.ts';
import { closeAndResetTraining, saveTrainingToAPI } from '../../trainer/store/requests/saving.ts';
import { cancelSelection } from '../../trainer/store/slices/selections.ts';
import {
  ActiveWalkthroughContext,
  resetWalkthroughState,
  setWalkthroughCompleted,
  startWalkthroughExperience,
  updateActiveWalkthroughContext,
  updateWalkthroughIsReplaying,
  updateWalkthroughIsTransitioning,
  type WalkthroughConfig,
} from '../../trainer/store/slices/walkthrough.ts';
import { dispatch, getState } from '../../trainer/store/store.ts';
import {
  WalkthroughCompletionActions as Completion,
  type WalkthroughMessage as Message,
} from '../../trainer/store/walkthrough-messages.ts';
import { getTrainingWindow } from '../session/training-window.ts';
import { callInWindow, dismissGuide, showStep } from './guide-calls.ts';

export const tag = '[Walkthrough]: ';

/** A busy machine may need as long until both windows have their guides. */
const startUpMs = 60_000;

export type GuideConfig = WalkthroughConfig & { pendoGuideId: string };

/**
 * With `never` as its parameter, a handler of whatever message type fits in this list, so the
 * compiler does not check that a handler matches its channel.
 */
export type MessageListeners = readonly (readonly [
  channel: Message | I18nMessage,
  handler: (message: never) => unknown,
])[];

const { SAVE_AND_CONTINUE, SAVE_AND_CLOSE, CLOSE_WITHOUT_SAVING } = Completion;
/**
 * The keys double as the list of known actions when a tour completes; the texts are only for the
 * log.
 */
const detected: Record<string, string> = {
  [SAVE_AND_CONTINUE]: 'saving and continuing',
  [SAVE_AND_CLOSE]: 'saving and closing',
  [CLOSE_WITHOUT_SAVING]: 'closing without saving',
};

/** One tour listens at a time. */
let stopListening = () => {};

/** What every guided tour has: the trainer window's agent, the messages that reach it, and how it ends. */
export abstract class GuidedTour<Agent extends string> {
  readonly pendoGuideId: string;
  walkthroughCompleted = false;
  initialized = false;
  isReinitializing = false;
  initializationTimeout: NodeJS.Timeout;
  /**
   * Set by the function that `listen` leaves in `stopListening`, and not cleared again here: a
   * tour that has ended cannot be resumed.
   */
  protected hasEnded = false;

  /**
   * A flag holds the start back only if its key is present with the value false, so each agent
   * that must be waited for needs an entry in both records from the beginning.
   */
  abstract readonly pendoIsReady: Record<Agent | 'trainer', boolean>;
  abstract readonly pendoGuideIsLoaded: Record<Agent | 'trainer', boolean>;
  abstract readonly messageListeners: MessageListeners;

  abstract initialize(): Promise<void>;
  abstract handleReady(): Promise<void>;

  /**
   * Fields of a subclass do not exist until this constructor returns. That is why it touches
   * neither flags nor listeners, and `listen` is a separate step.
   */
  constructor(config: GuideConfig) {
    this.pendoGuideId = config.pendoGuideId;
    dispatch(startWalkthroughExperience(config));
    this.initializationTimeout = setTimeout(
      () => this.rollbarErrorAndExit('Guides not ready in time, exiting.'),
      startUpMs,
    );
  }

  /** Of the windows only the trainer's has a part in the tour. */
  protected listen(): void {
    // A tour that still listens is ended here: its timeout is cleared and its handlers are
    // removed, but its guides are not dismissed and the store is not reset.
    stopListening();
    const stops = this.messageListeners.map(([channel, handler]) =>
      desktop().channels.on(channel, 'local', async ({ sender }, message) => {
        // The window is looked up for each message, as it may have changed since. A message
        // without a sender passes.
        if (sender && sender !== getTrainingWindow()?.page) return;
        try {
          // `call` lets subclasses list plain methods without binding them. Awaiting inside the
          // try catches a rejected promise as well as a direct throw.
          await handler.call(this, message as never);
        } catch (error) {
          RollbarUtil.error(`${tag}The message [${channel}] could not be handled`, error);
        }
      }),
    );
    stopListening = () => {
      this.hasEnded = true;
      clearTimeout(this.initializationTimeout);
      for (const stop of stops) stop();
    };
  }

  /**
   * Each flag change ends up here. With ready at {trainer: true} and loaded at {trainer: false},
   * the flags are [true, false] and nothing happens; once the second turns true, the timeout is
   * cleared and the first step is shown. Repeated messages stop at `initialized`.
   */
  handleReadyStateUpdate(): void {
    const flags = [this.pendoIsReady, this.pendoGuideIsLoaded].flatMap(each => Object.values(each));
    if (this.initialized || this.hasEnded || flags.includes(false)) return;
    clearTimeout(this.initializationTimeout);
    this.initialized = true;
    this.tellInitialized();
    this.handleReady().catch(error => RollbarUtil.error(`${tag}The first step could not be shown`, error));
  }
  protected tellInitialized(): void {}

  handleTrainerPendoReadyMessage(): void {
    this.pendoIsReady.trainer = true;
    this.handleReadyStateUpdate();
  }
  /**
   * Guides that loaded without the one for this tour do not count. The flag then stays false, and
   * unless a later message sets it, the timeout ends the tour.
   */
  handleTrainerGuidesLoadedMessage(message?: { appropriateWalkthroughGuideLoaded?: unknown }): void {
    if (message?.appropriateWalkthroughGuideLoaded !== true) return;
    this.pendoGuideIsLoaded.trainer = true;
    this.handleReadyStateUpdate();
  }
  handleTrainerGuidesFailedMessage(): void {
    this.rollbarErrorAndExit('Guides could not be loaded in the trainer, exiting.');
  }
  handleWalkthroughGuidesFailedMessage(): void {
    this.rollbarErrorAndExit('Guides could not be loaded in the walkthrough page, exiting.');
  }
  /**
   * Anything but a literal true, a missing message included, counts as false.
   */
  handleTransitionUpdateMessage(message?: { isTransitioning?: unknown }): void {
    dispatch(updateWalkthroughIsTransitioning(message?.isTransitioning === true));
  }
  handleReplayingUpdateMessage(message?: { isReplaying?: unknown }): void {
    dispatch(updateWalkthroughIsReplaying(message?.isReplaying === true));
  }

  /**
   * If the call into the page rejects, the transition flag stays as it was and the window is not
   * brought up; the caller gets the error. A guide or step unknown to the page is no error, so
   * both still happen.
   */
  async showInTrainer(stepIndex: number): Promise<void> {
    const window = getTrainingWindow();
    if (!window) return;
    await callInWindow(window.page, showStep, this.pendoGuideId, stepIndex);
    dispatch(updateWalkthroughIsTransitioning(false));
    window.show();
  }

  /** The guide has come to its end: its configuration says what becomes of the test. */
  handleWalkthroughCompleted(): void {
    this.walkthroughCompleted = true;
    console.debug(`${tag}Walkthrough experience completed, tearing down`);
    dispatch(updateActiveWalkthroughContext(ActiveWalkthroughContext.UNDEFINED));
    const { walkthrough, organizations, branches } = getState();
    const { completionAction: action } = walkthrough.config ?? {};
    if (typeof action === 'string' && Object.hasOwn(detected, action)) {
      console.debug(`${tag}completionAction [${action}] detected, ${detected[action]}`);
    } else {
      const name = typeof action === 'string' ? action : 'unknown';
      console.debug(`${tag}Default completionAction case reached: (${name}). Closing without saving`);
    }
    // Closing without saving shares the other branch with unknown and missing actions: an action
    // of 'other' is logged by that name, and the test is closed unsaved.
    const isToBeSaved = action === SAVE_AND_CONTINUE || action === SAVE_AND_CLOSE;
    const end = isToBeSaved
      ? saveTrainingToAPI(organizations.current ?? '', action, branches.currentBranch)
      : closeAndResetTraining();
    // Not awaited: teardown below goes ahead while the save or close may still be running, and a
    // failure is only reported.
    Promise.resolve(dispatch(end)).catch(error =>
      RollbarUtil.error(`${tag}The test of a completed tour could not be saved or closed`, error),
    );
    this.handleTeardown();
  }

  /** The test has been saved, which is what the tour is for. */
  handleTeardownWalkthroughMessage(): void {
    this.walkthroughCompleted = true;
    this.handleTeardown();
  }
  handleCleanupWalkthroughMessage(): void {
    this.handleTeardown();
  }
  handleCancelWalkthroughMessage(): void {
    this.handleTeardown();
  }

  /**
   * The reset runs even if the tour had ended before, when teardown returns at once, and it
   * replaces the completed state that teardown may just have set.
   */
  handleWalkthroughTrainerWindowClosed(): void {
    this.handleTeardown();
    // The next session has nothing to congratulate on.
    dispatch(resetWalkthroughState());
  }

  /** Session and steps stay; everything that the tour has put over them goes. */
  handleTeardown(): void {
    // Several endings can arrive for one tour; only the first has an effect. `stopListening` comes
    // next because it sets this flag, which also shuts out calls made during the steps below.
    if (this.hasEnded) return;
    stopListening();
    this.dismissGuides();
    dispatch(this.walkthroughCompleted ? setWalkthroughCompleted() : resetWalkthroughState());
    trainingContext
      .sendMessageToAllFramesOfCurrentTab({ action: TEARDOWN_WALKTHROUGH_MESSAGE })
      .catch(error => console.warn(`${tag}The page could not be told of the end`, error));
    // The page has just stopped to offer its elements.
    if (!getState().selections.displayingOverlay) return;
    // Reached only while an element is being picked: the selection is dropped and the trainer goes
    // back to its root path.
    dispatch(cancelSelection());
    dispatch(trainerNavigation(getRootPath()));
  }

  /**
   * Covers the trainer window only. Teardown does not wait for it.
   */
  protected dismissGuides(): void {
    const page = getTrainingWindow()?.page;
    if (page) callInWindow(page, dismissGuide).catch(this.ignoreClosed);
  }
  /** A window that closes takes its guide along. */
  protected readonly ignoreClosed = (error: unknown): void =>
    console.debug(`${tag}A guide could not be taken away: ${messageOf(error)}`);

  /**
   * The check has to come before teardown, which sets `hasEnded`; it keeps a second failure from
   * being reported and from opening the failure window again.
   */
  rollbarErrorAndExit(message: string, variant?: string): void {
    if (this.hasEnded) return;
    RollbarUtil.error(`${tag}${message}`);
    this.handleTeardown();
    tellOfFailure(variant);
  }
}

/** The window says what has happened, and offers to try it again. */
export const tellOfFailure = (variant?: string): void =>
  openSecondaryWindowFor(
    OpenSecondaryWindowMessageEnum.OPEN_WALKTHROUGH_FAILED_MESSAGE,
    undefined,
    variant && `variant=${encodeURIComponent(variant)}`,
  );
