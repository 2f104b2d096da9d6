/*
 * Runs a tour whose steps appear in the trainer window and nowhere else. The constructor
 * subscribes to the messages, and initialize polls until the trainer window, its agent and the
 * account data are there. It shows nothing itself: handleReady brings up the first step after a
 * pause, or leaves it out when the agent was only set up again. Onboarding updates go past the
 * guide and on to the web application.
 */
import { TrainerMessageToUiAction } from '../../shell/channels/web-application.ts';
import { sleep } from '../../shell/config/retries.ts';
import { getVornAppView } from '../../shell/main/state.ts';
import { emitCustomEventToVornApp } from '../../shell/main/web-app-messages.ts';
import { getState } from '../../trainer/store/store.ts';
import { WalkthroughMessage as Message } from '../../trainer/store/walkthrough-messages.ts';
import { getTrainingWindow } from '../session/training-window.ts';
import { callInWindow } from './guide-calls.ts';
import { type GuideConfig, GuidedTour, type MessageListeners, tag } from './guided-tour.ts';

const MAX_PENDO_INIT_RETRIES = 40;
const PENDO_INIT_INTERVAL = 250;

/** The trainer has just opened, and the device takes its place beside it. */
const firstStepMs = 3000;

/** A guided tour that shows in the trainer window alone: the device has no guide of its own. */
export class MobileWalkthroughExperience extends GuidedTour<'trainer'> {
  /**
   * The tour with a page in the test browser keeps a second entry for that page; here the trainer
   * is the one place to wait for.
   */
  readonly pendoIsReady = { trainer: false };
  readonly pendoGuideIsLoaded = { trainer: false };
  /**
   * No context switch or navigation is listened for, as there is no second place to go to.
   * Completion ends the tour directly, without a look at the configured completion action.
   */
  readonly messageListeners: MessageListeners = [
    [Message.WALKTHROUGH_COMPLETED, this.handleWalkthroughCompleted],
    [Message.WALKTHROUGH_TRANSITION_UPDATE, this.handleTransitionUpdateMessage],
    [Message.WALKTHROUGH_REPLAY_UPDATE, this.handleReplayingUpdateMessage],
    [Message.TEARDOWN_WALKTHROUGH, this.handleTeardownWalkthroughMessage],
    [Message.CLEANUP_WALKTHROUGH, this.handleCleanupWalkthroughMessage],
    [Message.CANCEL_WALKTHROUGH, this.handleCancelWalkthroughMessage],
    [Message.WALKTHROUGH_PENDO_GUIDES_FAILED, this.handleWalkthroughGuidesFailedMessage],
    [Message.TRAINER_PENDO_IS_READY, this.handleTrainerPendoReadyMessage],
    [Message.TRAINER_PENDO_GUIDES_LOADED, this.handleTrainerGuidesLoadedMessage],
    [Message.TRAINER_PENDO_GUIDES_FAILED, this.handleTrainerGuidesFailedMessage],
    [Message.ONBOARDING_STATE_UPDATE, this.handleOnboardingStateUpdateMessage],
  ];

  constructor(config: GuideConfig) {
    super(config);
    // Fields of a subclass are set only after super() has returned, so the list of listeners does
    // not exist any earlier than this.
    this.listen();
  }

  /** Sees whether the trainer has what its guides need; its agent starts by itself. */
  async initialize(): Promise<void> {
    const again = this.isReinitializing ? 're' : '';
    console.debug(`${tag}Attempting walkthrough experience ${again}initialization`);
    // The end of the tour is looked for before the pause, so a tour that ends during a pause still
    // makes that one check.
    for (let retries = 0; retries < MAX_PENDO_INIT_RETRIES && !this.hasEnded; retries++) {
      if (retries) {
        await sleep(PENDO_INIT_INTERVAL);
        console.log(`${tag}Initialization retries: ${retries}`);
      }
      try {
        if (await this.hasAllItNeeds()) return;
      } catch (error) {
        console.log(`${tag}Error during initialization`, error);
      }
    }
  }

  private async hasAllItNeeds(): Promise<boolean> {
    const window = getTrainingWindow();
    if (!window) {
      console.log(`${tag}No training window found yet during walkthrough initialization`);
      return false;
    }
    if (!(await callInWindow(window.page, () => globalThis.window.pendo !== undefined))) {
      console.debug(`${tag}Pendo global undefined in trainer, retrying`);
      return false;
    }
    // The agent can be there before the store is filled, so user, organization and billing account
    // are each waited for as well.
    const { user, organizations, billing } = getState();
    if (!user.self || !organizations.current || !billing.account) {
      console.debug(`${tag}Missing state for initialization, retrying`);
      return false;
    }
    console.debug(`${tag}Attempting Pendo intialization in walkthrough-app`);
    return true;
  }

  async handleReady(): Promise<void> {
    // After a reinitialization the person is already somewhere in the tour; going on would throw
    // them back to step 0.
    if (this.isReinitializing) {
      console.debug(`${tag}Successfully reinitialized`);
      this.isReinitializing = false;
      return;
    }
    console.debug(`${tag}Showing first step in trainer`);
    await sleep(firstStepMs);
    // The tour can be cancelled during the three seconds of the pause.
    if (this.hasEnded) return;
    await this.showInTrainer(0);
  }

  /** The web application keeps how far a new user has come. */
  handleOnboardingStateUpdateMessage(message?: object): void {
    // The action is spread in last, so a field of that name in the message cannot replace it.
    // Without a message the action goes out alone.
    const action = TrainerMessageToUiAction.PENDO_ONBOARDING_STATE_UPDATE;
    emitCustomEventToVornApp(getVornAppView(), { ...message, action });
  }
}
