import { type Browser, BrowserEvent, type Frame, type Page } from '../../execution/contract.ts';
import { RollbarUtil } from '../../model/page/index.ts';
import { translate } from '../../shell/texts/translate.ts';
import { resetHovers } from '../../trainer/store/slices/hover.ts';
import { setReplayResponse } from '../../trainer/store/slices/replay.ts';
import { dispatch, getState } from '../../trainer/store/store.ts';
import { EXPOSED_MESSAGING_FUNCTION, readContentScript, worldNameFor } from '../frames/content-script.ts';
import { razarevoTrainingContext } from './current-context.ts';
import { followNavigations } from './navigation-listener.ts';
import { warnOfAnswers } from './not-recorded.ts';
import { PageBridge } from './page-bridge.ts';
import { carryStatePushes } from './state-pushes.ts';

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
