import type { Protocol } from 'puppeteer-core';
import { messageOf, quoted, say } from '../../model/page/index.ts';
import { VisitUrlStep } from '../../model/steps/script/index.ts';
import { awaitSave, letPageFinish } from '../answers-to-step.ts';
import type { StepResult } from '../contract.ts';
import { openPage, remarkOn, remarkOnStatus, shownAddress } from '../pages/open-page.ts';
import { setPageSize } from '../pages/viewport.ts';
import { StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import { textForLog } from '../values/values.ts';
import type { Verbs } from './verbs.ts';

export const pageVerbs: Verbs<'visit_url' | 'navigate' | 'set_viewport' | 'wait' | 'echo' | 'await_uploads'> =
  {
    visit_url: async ({ url }, run) => {
      const address = completeAddress(run.text(url));
      await letPageFinish(run);
      const remark = await open(run, address);
      return { said: say`Opened ${shownAddress(address)}.`, ...remark };
    },

    navigate: async ({ navigation, savedTo }, run) => {
      const { driver } = run.frame.page();
      if (savedTo) await awaitSave(run, savedTo);
      await letPageFinish(run);
      if (navigation === 'reload') {
        run.beginToAct();
        const remark = await open(run, driver.url(), options => driver.reload(options));
        return { said: say`Loaded the page again.`, ...remark };
      }
      if (navigation !== 'back' && navigation !== 'forward')
        throw new StepFailure(say`vorn does not know how to navigate ${quoted(navigation)}.`);
      const address = await neighbour(run, navigation);
      run.beginToAct();
      const remark = await open(run, address, options =>
        navigation === 'back' ? driver.goBack(options) : driver.goForward(options),
      );
      return { said: navigation === 'back' ? say`Went back.` : say`Went forward.`, ...remark };
    },

    set_viewport: async ({ size = {} }, run) => {
      const { width, height } = await setPageSize(run, size);
      return say`The page is ${width} pixels wide and ${height} high.`;
    },

    wait: async ({ milliseconds }, run) => {
      await run.pause(milliseconds);
      return say`Waited for ${milliseconds / 1000} seconds.`;
    },

    echo: async ({ value }, run) => {
      const said = say`${textForLog(value, run.session.variables)}`;
      return { said, ...(value.includes('{{') && { remark: said }) };
    },

    await_uploads: async (_descriptor, run) => {
      await run.until(
        async () => run.session.browser.uploads.areOver(),
        over => over,
        run.patience.find,
      );
      if (!run.session.browser.uploads.areOver())
        throw new StepFailure(say`The uploads of the page take too long.`);
      return {
        said: say`No upload is under way.`,
        ...remarkOnStatus(run.session.browser.uploads.takeRefusal()),
      };
    },
  };

/** Variables may have given an address that no step could be saved with. */
function completeAddress(url: string): string {
  try {
    return VisitUrlStep.normalizeUrl(url);
  } catch (error) {
    throw new StepFailure(say`Could not open the page: ${messageOf(error)}.`);
  }
}

async function open(
  { session, frame }: StepRun,
  address: string,
  load?: Parameters<typeof openPage>[0]['load'],
): Promise<Pick<StepResult, 'remark'>> {
  const { browser, options, pageFrameContext } = session;
  const page = frame.page();
  const patienceMs = options.visitUrlTimeout;
  const isPage = await openPage({ browser, page, address, patienceMs, ...(load && { load }) });
  if (!isPage) return {};
  pageFrameContext.currentFrame = page.mainFrame();
  return remarkOn(browser, page.mainFrame());
}

/** The address of the page before or after this one. */
async function neighbour(run: StepRun, direction: 'back' | 'forward'): Promise<string> {
  const { currentIndex, entries } = await run.frame
    .page()
    .makeCDPCall<Protocol.Page.GetNavigationHistoryResponse>('Page.getNavigationHistory');
  const entry = entries[currentIndex + (direction === 'back' ? -1 : 1)];
  if (entry) return entry.url;
  throw new StepFailure(
    direction === 'back'
      ? say`Could not go back: there is no page before this one.`
      : say`Could not go forward: there is no page after this one.`,
  );
}
