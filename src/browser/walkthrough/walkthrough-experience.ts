import type { Page } from '../../execution/contract.ts';
import { messageOf } from '../../model/page/index.ts';
import { I18nMessage } from '../../shell/channels/texts.ts';
import { BASE_WALKTHROUGH_APP_URL } from '../../shell/config/constants.ts';
import { getLanguage } from '../../shell/settings/settings.ts';
import { PENDO_TO_SHELL_MESSAGE_TYPE } from '../../trainer/store/apis/walkthrough-vocabulary.ts';
import { getRootPath, trainerNavigation } from '../../trainer/store/navigation.ts';
import { isReplayActive } from '../../trainer/store/selectors.ts';
import {
  ActiveWalkthroughContext as Context,
  updateActiveWalkthroughContext,
} from '../../trainer/store/slices/walkthrough.ts';
import { dispatch, getState } from '../../trainer/store/store.ts';
import {
  WalkthroughMessage as Message,
  WalkthroughFailureComponentVariant,
} from '../../trainer/store/walkthrough-messages.ts';
import { withoutRecording } from '../pages/navigation-listener.ts';
import { getTrainingWindow } from '../session/training-window.ts';
import {
  callInWindow,
  canShowStep,
  changeIdentity,
  dismissGuide,
  firstEmptyStep,
  isAgentReady,
  pageOfStep,
  showStep,
  startAgent,
} from './guide-calls.ts';
import { type GuideConfig, GuidedTour, type MessageListeners, tag } from './guided-tour.ts';
import { preparePage } from './prepare-page.ts';
import { RecordedOnTour } from './recorded-on-tour.ts';
import { describeViewer } from './viewer.ts';

const { PENDO_AGENT } = WalkthroughFailureComponentVariant;
const tourOrigin = new URL(BASE_WALKTHROUGH_APP_URL).origin;

interface GuideStepMessage {
  stepId?: unknown;
  stepIndex?: unknown;
}

/** A guided tour that goes back and forth between the trainer window and the first page of the test browser. */
export class WalkthroughExperience extends GuidedTour<'walkthroughApp'> {
  readonly pendoIsReady = { trainer: false, walkthroughApp: false };
  readonly pendoGuideIsLoaded = { trainer: false, walkthroughApp: false };
  readonly messageListeners: MessageListeners = [
    [Message.SWITCH_CONTEXT, this.handleSwitchContextMessage],
    [Message.TEARDOWN_WALKTHROUGH, this.handleTeardownWalkthroughMessage],
    [Message.CLEANUP_WALKTHROUGH, this.handleCleanupWalkthroughMessage],
    [Message.CANCEL_WALKTHROUGH, this.handleCancelWalkthroughMessage],
    [Message.WALKTHROUGH_REPLAY_UPDATE, this.handleReplayingUpdateMessage],
    [Message.WALKTHROUGH_TRANSITION_UPDATE, this.handleTransitionUpdateMessage],
    [Message.WALKTHROUGH_NAVIGATED, this.handleWalkthroughNavigatedMessage],
    [Message.WALKTHROUGH_COMPLETED, this.handleGuideCompletedMessage],
    [Message.WALKTHROUGH_PENDO_IS_READY, this.handleWalkthroughPendoReadyMessage],
    [Message.WALKTHROUGH_PENDO_GUIDES_LOADED, this.handleWalkthroughGuidesLoadedMessage],
    [Message.WALKTHROUGH_PENDO_GUIDES_FAILED, this.handleWalkthroughGuidesFailedMessage],
    [Message.TRAINER_PENDO_IS_READY, this.handleTrainerPendoReadyMessage],
    [Message.TRAINER_PENDO_GUIDES_LOADED, this.handleTrainerGuidesLoadedMessage],
    [Message.TRAINER_PENDO_GUIDES_FAILED, this.handleTrainerGuidesFailedMessage],
    [I18nMessage.LANGUAGE_CHANGED, this.handleUpdateLocaleMessage],
  ];
  /** The step that the page shows, or will show when the person is back on it. */
  private inPage: number | undefined;
  private readonly recorded = new RecordedOnTour();

  constructor(
    config: GuideConfig,
    private walkthroughPage: Page | undefined,
  ) {
    super(config);
    this.listen();
    console.debug(`${tag}New walkthrough experience instance created`);
  }

  start(): void {
    if (!this.pendoGuideId) this.rollbarErrorAndExit('Provided Pendo Guide Id is falsy, exiting.');
    else if (!this.walkthroughPage) {
      this.rollbarErrorAndExit('Provided browser page not defined, exiting.');
    } else void this.initialize();
  }

  /** The agent of the page tells when it is ready, and whether it has the guide. */
  async initialize(): Promise<void> {
    const page = this.walkthroughPage!;
    const again = this.isReinitializing ? 're' : '';
    console.debug(`${tag}Attempting walkthrough experience ${again}initialization`);
    try {
      await preparePage(page);
      const hasAgent = await page.evaluate(startAgent, {
        identity: describeViewer(getLanguage()),
        origin: tourOrigin,
        guideId: this.pendoGuideId,
        messageType: PENDO_TO_SHELL_MESSAGE_TYPE,
        messages: {
          ready: Message.WALKTHROUGH_PENDO_IS_READY,
          loaded: Message.WALKTHROUGH_PENDO_GUIDES_LOADED,
          failed: Message.WALKTHROUGH_PENDO_GUIDES_FAILED,
        },
      });
      if (hasAgent) return;
      if (this.isReinitializing) await this.followPage();
      else this.rollbarErrorAndExit('Guide agent not found in the walkthrough page, exiting.', PENDO_AGENT);
    } catch (error) {
      // The page has gone on to another document, which is told of in its turn.
      console.debug(`${tag}Issue during initialization: ${messageOf(error)}`);
    }
  }

  protected override tellInitialized(): void {
    console.log(`${tag}Pendo is initialized with appropriate guide loaded in both applications`);
  }

  async handleReady(): Promise<void> {
    if (this.isReinitializing) {
      console.log(`${tag}Successfully reinitialized`);
      this.isReinitializing = false;
      return;
    }
    console.log(`${tag}Showing first step in trainer`);
    await this.showGuideStepInTrainer('', 0);
  }

  handleWalkthroughPendoReadyMessage(): void {
    this.pendoIsReady.walkthroughApp = true;
    this.handleReadyStateUpdate();
  }

  async handleWalkthroughGuidesLoadedMessage(message?: {
    appropriateWalkthroughGuideLoaded?: unknown;
  }): Promise<void> {
    const guide = `[guideId: ${this.pendoGuideId}]`;
    if (message?.appropriateWalkthroughGuideLoaded !== true) {
      console.log(`${tag}Appropriate guide ${guide} not loaded in walkthrough-app`);
      return;
    }
    console.log(`${tag}Appropriate Guide loaded in walkthrough-app ${guide}`);
    this.pendoGuideIsLoaded.walkthroughApp = true;
    this.handleReadyStateUpdate();
    await this.followPage();
  }

  /** A step's id and index come from a page. */
  private handleSwitchContextMessage({ stepId, stepIndex }: GuideStepMessage = {}): Promise<void> {
    const isIndex = Number.isInteger(stepIndex) && Number(stepIndex) >= 0;
    return this.handleNextStepWithContextSwitch(
      typeof stepId === 'string' ? stepId : '',
      isIndex ? Number(stepIndex) : undefined,
    );
  }

  async handleNextStepWithContextSwitch(stepId: string, stepIndex: number | undefined): Promise<void> {
    const asked = `stepIndex: ${stepIndex}, stepId: ${stepId}`;
    console.debug(`${tag}Walkthrough context switch requested: [${asked}]`);
    const { inPage } = this;
    this.inPage = undefined;
    const { canShowInTrainer, canShowInWalkthrough } = await this.determineCanShow(stepIndex);
    if (this.hasEnded) return;
    if (canShowInTrainer) {
      this.recorded.keep();
      // The person has left the form for which the page was to be used.
      if (inPage !== undefined && stepIndex! < inPage) this.dismissInPage();
      dispatch(updateActiveWalkthroughContext(Context.TRAINER));
      await this.showGuideStepInTrainer(stepId, stepIndex);
    } else if (stepIndex !== undefined && (canShowInWalkthrough || (await this.readAddress(stepIndex)))) {
      this.inPage = stepIndex;
      await this.followPage();
    } else {
      this.rollbarErrorAndExit(
        `Pendo guide step [guideId: ${this.pendoGuideId}, ${asked}] not able to show in either window, exiting.`,
      );
    }
  }

  async determineCanShow(stepIndex: number | undefined) {
    if (stepIndex === undefined) return { canShowInTrainer: false, canShowInWalkthrough: false };
    const canShowInWalkthrough = await this.canShowInPage(stepIndex);
    const window = getTrainingWindow();
    const canShowInTrainer =
      window !== undefined && (await callInWindow(window.page, canShowStep, this.pendoGuideId, stepIndex));
    return { canShowInTrainer, canShowInWalkthrough };
  }

  /** A page that is just being left has no answer, and can show nothing. */
  private canShowInPage(stepIndex: number): Promise<boolean> {
    return this.callInPage(canShowStep, stepIndex).catch(() => false);
  }

  private callInPage<Result>(call: (guideId: string, stepIndex: number) => Result, stepIndex: number) {
    return this.walkthroughPage!.evaluate(call, this.pendoGuideId, stepIndex);
  }

  /** Where the page is that has the step: the trainer's agent knows the whole guide, wherever the test browser is. */
  private async readAddress(stepIndex: number): Promise<string | undefined> {
    const window = getTrainingWindow();
    const path = window && (await callInWindow(window.page, pageOfStep, this.pendoGuideId, stepIndex));
    return path ? new URL(path, BASE_WALKTHROUGH_APP_URL).href : undefined;
  }

  /**
   * The person may have gone elsewhere, from where the trainer offers the way back, or have just come back. Where the
   * page has forgotten what was typed, it is typed again, and stands in the test once.
   */
  private async followPage(): Promise<void> {
    const { inPage } = this;
    if (inPage === undefined) return;
    const isHere = await this.canShowInPage(inPage);
    const empty = isHere ? await this.callInPage(firstEmptyStep, inPage).catch(() => -1) : -1;
    if (inPage !== this.inPage || this.hasEnded) return;
    dispatch(updateActiveWalkthroughContext(isHere ? Context.BROWSER : Context.UNDEFINED));
    if (!isHere) return;
    this.inPage = empty < 0 ? inPage : empty;
    this.recorded.reach(this.inPage, empty >= 0);
    await this.showGuideStepInWalkthrough('', this.inPage);
  }

  /** The person has closed the page, and perhaps its browser. Another one can take its place. */
  handlePageClosed(): void {
    if (!this.initialized && !this.isReinitializing) this.handleTeardown();
    else if (this.inPage !== undefined && !this.hasEnded) {
      dispatch(updateActiveWalkthroughContext(Context.UNDEFINED));
    }
  }

  async goOnIn(page: Page): Promise<void> {
    this.walkthroughPage = page;
    // No element is picked any more for the form that is open.
    if (this.inPage !== undefined) dispatch(trainerNavigation(getRootPath()));
    await this.handleWalkthroughNavigatedMessage();
  }

  async returnToTour(): Promise<void> {
    const page = this.walkthroughPage!;
    const { inPage } = this;
    await page.bringToFront();
    // The page needs no new address where it was only behind another one.
    if (inPage !== undefined && (await this.canShowInPage(inPage))) return;
    const address = (inPage !== undefined && (await this.readAddress(inPage))) || BASE_WALKTHROUGH_APP_URL;
    await withoutRecording(page, address, () => page.goto(address));
  }

  async showGuideStepInTrainer(_stepId: string, stepIndex: number | undefined): Promise<void> {
    if (stepIndex === undefined) this.exitWithoutIndex();
    else await this.showInTrainer(stepIndex);
  }

  async showGuideStepInWalkthrough(_stepId: string, stepIndex: number | undefined): Promise<void> {
    if (stepIndex === undefined) {
      this.exitWithoutIndex();
      return;
    }
    await this.callInPage(showStep, stepIndex);
    await this.walkthroughPage!.bringToFront();
  }

  private exitWithoutIndex(): void {
    this.rollbarErrorAndExit(`Guide [guideId: ${this.pendoGuideId}] stepIndex not defined, exiting.`);
  }

  async handleWalkthroughNavigatedMessage(): Promise<void> {
    // The pages of a replay come and go; the last one is looked at when it is over.
    if (isReplayActive(getState())) return;
    console.debug(`${tag}User navigated in walkthrough app, checking if we need to reinitialize Pendo`);
    const isReady = await this.walkthroughPage!.evaluate(isAgentReady, tourOrigin).catch(() => {
      console.debug(`${tag}Issue checking if Pendo is ready, proceeding to reinitialize`);
      return false;
    });
    if (isReady) {
      console.debug(`${tag}Pendo is already ready, no need to reinitialize`);
      // The browser brings back pages as they were left.
      await this.followPage();
      return;
    }
    // Empty pages and those of the browser itself never get ready for an agent.
    if (this.inPage !== undefined && !this.walkthroughPage!.url().startsWith(tourOrigin)) {
      await this.followPage();
      return;
    }
    this.pendoIsReady.walkthroughApp = false;
    this.pendoGuideIsLoaded.walkthroughApp = false;
    // On its way to the first address the page has not yet been part of anything.
    this.isReinitializing ||= this.initialized;
    this.initialized = false;
    await this.initialize();
  }

  override async handleReplayingUpdateMessage(message?: { isReplaying?: unknown }): Promise<void> {
    super.handleReplayingUpdateMessage(message);
    if (message?.isReplaying === true) return;
    // The run has given the keyboard to the page.
    if (getState().walkthrough.activeContext === Context.TRAINER) getTrainingWindow()?.focus();
    await this.handleWalkthroughNavigatedMessage();
  }

  /** Without further orders the person saves the test, which ends the tour. */
  private handleGuideCompletedMessage(): void {
    if (getState().walkthrough.config?.completionAction) this.handleWalkthroughCompleted();
  }

  async handleUpdateLocaleMessage({ locale }: { locale?: string } = {}): Promise<void> {
    if (!locale) {
      console.debug(`${tag}Locale update requested with falsy locale`);
      return;
    }
    const { user, billing, organizations } = getState();
    if (!user.self || !organizations.current || !billing.account) {
      console.debug(`${tag}Missing state for updateOptions`);
      return;
    }
    await this.walkthroughPage?.evaluate(changeIdentity, describeViewer(locale), tourOrigin);
  }

  protected override dismissGuides(): void {
    super.dismissGuides();
    this.dismissInPage();
  }
  private dismissInPage(): void {
    this.walkthroughPage?.evaluate(dismissGuide).catch(this.ignoreClosed);
  }
}
