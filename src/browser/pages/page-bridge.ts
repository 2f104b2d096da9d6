import type { BindingCaller, Page } from '../../execution/contract.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { desktop } from '../../shell/desktop.ts';
import { getTrainerSettings } from '../../shell/settings/settings.ts';
import { handleContentMessage, type MessageSender } from '../../trainer/host/content-messages.ts';
import { ContentToMainAction } from '../../trainer/store/apis/content-actions.ts';
import { CoreTrainerApis } from '../../trainer/store/apis/standalone-app-apis.ts';
import {
  RELAYED_WALKTHROUGH_MESSAGES,
  WALKTHROUGH_RELAY_ACTION,
} from '../../trainer/store/apis/walkthrough-vocabulary.ts';
import { shouldListenForTrainedStep } from '../../trainer/store/selectors.ts';
import { getState } from '../../trainer/store/store.ts';
import type { FrameSelectorInfo } from '../frames/frame-selectors.ts';
import { rememberChosenFiles } from './chosen-files.ts';
import { DragsBetweenFrames, findRelease } from './drags-between-frames.ts';
import {
  endWarning,
  hasWarnedSince,
  warnOfDeed,
  warnOfFrame,
  warnOfRest,
  warnWhileRecording,
} from './not-recorded.ts';
import type { RazarevoTrainingContext } from './razarevo-training-context.ts';
import { RecordOrder } from './record-order.ts';
import { noteDeed, savedBefore } from './saved-before.ts';

interface PageMessage {
  action?: string;
  /** What somebody did, of a message that is to become a step. */
  listener?: string;
  sourceEventTimeStamp?: number;
  files?: { url: string }[];
  isWithKey?: boolean;
  losesFormat?: boolean;
  /** Of a drag that begins in one frame and ends in another: each tells of its part. */
  isToOtherFrame?: boolean;
  isFromOtherFrame?: boolean;
  /** Of a release whose press was heard elsewhere. */
  screen?: { x: number; y: number };
  deed?: unknown;
  /** Of a deed that is only told of in case it has become no step, in milliseconds since 1970. */
  from?: number;
  to?: number;
  frameElementInfo?: { frameSelector?: FrameSelectorInfo };
  message?: string;
  [field: string]: unknown;
}

/** Somebody may have done more by the time a page tells of a deed. */
const remembered = 50;

type Answer = (message: PageMessage, caller: BindingCaller, sender: MessageSender) => unknown;

/**
 * What pages of the test browser say to the main process. Scripts of the tested page can speak here, too: who speaks is
 * told by the browser and not by the message.
 */
export class PageBridge {
  private readonly order = new RecordOrder(() => this.isInApplicationContext());
  private readonly warned = new WeakSet<Page>();
  private readonly drags = new DragsBetweenFrames();
  /** When somebody has last done what is recorded, the latest first. */
  private recordedAt: number[] = [];

  constructor(
    private readonly context: RazarevoTrainingContext,
    /** Settles once it is decided whether the page belongs to the session. */
    private readonly settle: (page: Page) => Promise<void> | undefined,
  ) {}

  receive(caller: BindingCaller, message: PageMessage): unknown {
    const { frameId, pageId } = this.context.frameContextTracker.identityOf(caller.frame);
    const sender: MessageSender = { tab: { id: pageId }, frameId, url: caller.frame.url() };
    const action = String(message?.action);
    const answer = Object.hasOwn(this.answers, action) ? this.answers[action] : undefined;
    return answer ? answer(message, caller, sender) : askTrainer(message, sender);
  }

  private readonly answers: Record<string, Answer> = {
    [ContentToMainAction.CHECK_TRAINING_STATUS]: async (message, { frame }, sender) => {
      // A frame has to know who it is before it tells of anything.
      this.context.frameContextTracker.performInitialFrameTracking(frame);
      await this.context.frameContextTracker.updateFrameInfo(frame);
      return askTrainer(message, sender);
    },
    [ContentToMainAction.CONTENT_RELOADED]: ({ frameElementInfo }, { frame }) => {
      const { frameSelector = {} } = frameElementInfo ?? {};
      this.context.frameContextTracker.updatePageFrameSelectorInfo(frame, frameSelector);
      void this.context.tellOfSelection(frame);
    },
    [ContentToMainAction.NOT_RECORDED]: ({ deed, from, to }, { page }) => {
      if (!from || !to || !this.isKnown(from, to)) warnOfDeed(deed, page);
    },
    [ContentToMainAction.RECORD]: (message, caller, sender) => this.record(message, caller, sender),
    [WALKTHROUGH_RELAY_ACTION]: ({ action: _, ...payload }, _caller, { tab }) => {
      const isExpected = getState().walkthrough.isInProgress && tab?.id === 'initial';
      const channel = RELAYED_WALKTHROUGH_MESSAGES.find(each => each === payload.message);
      if (isExpected && channel) desktop().channels.emit(channel, payload);
    },
  };

  private record(message: PageMessage, caller: BindingCaller, sender: MessageSender): void {
    const { page, frame } = caller;
    if (frame.parentFrame() && getTrainerSettings().ignoreIframes) {
      warnOfFrame(message.listener, page);
      return;
    }
    // An element is picked for a form, and while one is open nothing else is recorded.
    if (message.listener !== 'mouse-select' && !shouldListenForTrainedStep(getState())) {
      warnOfRest(message.listener, page);
      return;
    }
    const { isFromOtherFrame, isToOtherFrame, sourceEventTimeStamp: at = Date.now() } = message;
    const add = () => this.add(message, at, caller, sender);
    if (message.listener === 'drag-refused') {
      if (!this.recordedAt.some(time => time >= at)) warnWhileRecording('trainer:drop.not.recorded', page);
      return;
    }
    if (message.listener === 'released-outside' && message.screen) {
      void findRelease(at, message.screen, frame);
      return;
    }
    if (message.screen) {
      void this.drags.keepRelease(at, message.screen, frame, add);
      return;
    }
    if (isLeaving(message)) message.savedTo = savedBefore(at);
    noteDeed(at);
    if (isDeed(message)) this.recordedAt = [at, ...this.recordedAt].slice(0, remembered);
    if (isFromOtherFrame) {
      this.drags.keepDrop(at, page, add);
      return;
    }
    const recordDrop = isToOtherFrame && this.drags.takeDropAfter(at);
    if (isToOtherFrame && !recordDrop) {
      warnWhileRecording('trainer:drop.not.recorded', page);
      return;
    }
    add();
    if (recordDrop) recordDrop();
  }

  /** Whichever frame has recorded it. */
  private isKnown(from: number, to: number): boolean {
    return hasWarnedSince(from) || this.recordedAt.some(at => at >= from && at < to);
  }

  private add(message: PageMessage, at: number, { page, frame }: BindingCaller, sender: MessageSender): void {
    const { files, isWithKey, losesFormat } = message;
    if (losesFormat) warnWhileRecording('trainer:format.not.recorded', page);
    if (isWithKey) warnWhileRecording('trainer:held.key.not.recorded', page);
    const known = files && rememberChosenFiles(files, frame, this.isInApplicationContext());
    this.order.add(frame, at, [this.settle(page), known], () => this.hand(message, page, sender));
  }

  private readonly isInApplicationContext = () =>
    this.context.frameContextTracker.runTrainerInApplicationContext;

  private hand(message: PageMessage, page: Page, sender: MessageSender): void {
    const tabId = sender.tab!.id;
    if (!this.context.isTrackedTab(tabId)) {
      this.warnOfOutsideTab(page);
      return;
    }
    if (isDeed(message)) endWarning();
    // Where somebody does something is where they look.
    if (this.context.getActiveTab() !== tabId) CoreTrainerApis.tabs.onActivated.dispatchEvent({ tabId });
    const razarevoFrameInfo = { frameId: sender.frameId, pageId: tabId };
    askTrainer({ ...message, razarevoFrameInfo }, sender);
  }

  private warnOfOutsideTab(page: Page): void {
    if (this.warned.has(page)) return;
    this.warned.add(page);
    warnWhileRecording('trainer:tab.outside', page);
  }
}

/** The pointer may rest somewhere without a meaning. */
const isDeed = ({ listener, isNeeded }: PageMessage): boolean => listener !== 'hover' || Boolean(isNeeded);

function isLeaving({ listener, elementSelectors }: PageMessage): boolean {
  const [target] = [elementSelectors as ElementSelector | ElementSelector[]].flat();
  return listener === 'navigation' || (listener === 'click' && target?.tag_name === 'a');
}

/** Gives what the trainer answers, now or later; nothing when it has no answer to give. */
function askTrainer(message: PageMessage, sender: MessageSender): unknown {
  return new Promise(resolve => {
    const answersLater = handleContentMessage(message, sender, resolve);
    if (answersLater !== true) resolve(undefined);
  });
}
