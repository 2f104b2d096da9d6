import { type Browser, BrowserEvent, type Frame, type Page } from '../../execution/contract.ts';
import { RollbarUtil } from '../../model/page/index.ts';
import { translate } from '../../shell/texts/translate.ts';
import { TRAINER_REDUCER_UPDATE_EVENT } from '../../trainer/store/apis/reducer-updates.ts';
import { CoreTrainerApis } from '../../trainer/store/apis/standalone-app-apis.ts';
import { resetHovers } from '../../trainer/store/slices/hover.ts';
import { setReplayResponse } from '../../trainer/store/slices/replay.ts';
import { dispatch, getState } from '../../trainer/store/store.ts';
import { getCurrentBrowser } from '../control/test-browser.ts';
import {
  EXPOSED_MESSAGING_FUNCTION,
  readContentScript,
  worldNameFor,
  worldOf,
} from '../frames/content-script.ts';
import { razarevoTrainingContext } from './current-context.ts';
import { followNavigations } from './navigation-listener.ts';
import { warnOfAnswers } from './not-recorded.ts';
import { PageBridge } from './page-bridge.ts';

const prepared = new WeakSet<Browser>();

/** Makes a launched browser record: our script runs in every frame, from the first moment of each document. */
export async function setUpRecording(browser: Browser): Promise<void> {
  if (prepared.has(browser)) return;
  prepared.add(browser);
  const context = razarevoTrainingContext();
  const { runTrainerInApplicationContext } = context.frameContextTracker;
  const joining = new Map<Page, Promise<void>>();
  const [first] = await browser.pages();

  const join = (page: Page): void => {
    if (page === first || joining.has(page) || context.isOwnPage(page)) return;
    const joined = context
      .addTrainingTabAndRecordAwaitTabStep(page)
      .catch(error => {
        if (!page.isClosed()) RollbarUtil.error('A new tab could not join the session', error);
      })
      .finally(() => joining.delete(page));
    joining.set(page, joined);
  };

  const bridge = new PageBridge(context, page => {
    if (context.mayStillJoin(page)) join(page);
    return joining.get(page);
  });
  const world = worldNameFor(runTrainerInApplicationContext);
  await browser.exposeBinding(
    EXPOSED_MESSAGING_FUNCTION,
    (caller, message) => bridge.receive(caller, message),
    world,
  );
  const contentScript = await readContentScript();
  const binding = first?.mainFrame().getExposedFunctionBindingInfo(EXPOSED_MESSAGING_FUNCTION)
    .initScript.source;
  browser.addInitScript(`${world === 'isolated' ? binding : ''}\n${contentScript}`, world);

  const track = (frame: Frame): void => {
    context.frameContextTracker.trackAndInjectContentJs(frame, contentScript).catch(error => {
      // Frames come and go while they are being looked at.
      if (!frame.isDetached() && !frame.page().isClosed()) {
        console.debug('A frame of the test browser has no script of ours', error);
      }
    });
  };
  browser.on(BrowserEvent.PageOpened, page => {
    track(page.mainFrame());
    join(page);
  });
  browser.on(BrowserEvent.PageCrashed, () =>
    dispatch(setReplayResponse({ level: 'error', message: translate('trainer:page.crashed') })),
  );
  browser.on(BrowserEvent.PageClosed, page => context.frameContextTracker.forgetPage(page));
  browser.on(BrowserEvent.FrameNavigated, frame => {
    track(frame);
    const isNewPage = !frame.parentFrame() && browser.navigationOf(frame)?.kind !== 'sameDocument';
    // What the pointer was over has gone.
    if (isNewPage && getState().hover.hoverSequence.length) dispatch(resetHovers());
  });
  followNavigations(browser, () => context.frameContextTracker);
  warnOfAnswers(browser);
  for (const page of await browser.pages()) page.frames().forEach(track);
  carryStatePushes();
}

let carriesPushes = false;

/** Each change of the state that pages mirror reaches every frame's trainer event channel. */
function carryStatePushes(): void {
  if (carriesPushes) return;
  carriesPushes = true;
  CoreTrainerApis.trainerEventChannel.addEventListener(TRAINER_REDUCER_UPDATE_EVENT, body => {
    pushToFrames({ messageType: TRAINER_REDUCER_UPDATE_EVENT, body }).catch(error =>
      console.debug('The pages of the test browser could not be told of a change', error),
    );
  });
}

/** By the frame that is told. */
const pushes = new WeakMap<Frame, Promise<void>>();

/** One change after the other: a frame that loads a page hears of them late, and has to believe the last one. */
async function pushToFrames(message: object): Promise<void> {
  const browser = getCurrentBrowser();
  if (!browser?.isConnected()) return;
  for (const page of await browser.pages()) {
    for (const frame of page.frames()) {
      const earlier = pushes.get(frame) ?? Promise.resolve();
      pushes.set(
        frame,
        earlier.then(() => pushToFrame(frame, message)),
      );
    }
  }
}

async function pushToFrame(frame: Frame, message: object): Promise<void> {
  try {
    const world = await worldOf(
      frame,
      razarevoTrainingContext().frameContextTracker.runTrainerInApplicationContext,
    );
    await world.evaluate(
      (_engine, given) => (window as any).__vorn?.CoreTrainerApis.trainerEventChannel.emitEvent(given),
      message,
    );
  } catch {
    // A frame that is just changing its document asks how things stand when it starts.
  }
}
