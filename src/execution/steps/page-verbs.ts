import { messageOf } from '../../model/page/index.ts';
import { VisitUrlStep } from '../../model/steps/script/index.ts';
import { soon } from '../chrome/waiting.ts';
import { BrowserEvent, type Frame } from '../contract.ts';
import { StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import { explainUnopened, shownAddress } from '../unopened.ts';
import { textForLog } from '../values.ts';
import { setPageSize } from '../viewport.ts';
import type { Verbs } from './verbs.ts';

const defaultVisitMs = 30_000;
/** How long after the end of a navigation the browser may tell what has come of it. */
const answerMs = 1_000;

export const pageVerbs: Verbs<'visit_url' | 'navigate' | 'set_viewport' | 'wait' | 'echo' | 'await_uploads'> =
  {
    visit_url: async ({ url }, run) => {
      const address = completeAddress(run.text(url));
      await load(run, address, () => run.frame.page().goto(address, { timeout: visitMs(run) }));
      return `Opened ${shownAddress(address)}.`;
    },

    navigate: async ({ navigation }, run) => {
      const { driver } = run.frame.page();
      const options = { waitUntil: 'domcontentloaded', timeout: visitMs(run) } as const;
      const moves: Record<string, () => Promise<unknown>> = {
        reload: () => driver.reload(options),
        back: () => driver.goBack(options),
        forward: () => driver.goForward(options),
      };
      const move = Object.hasOwn(moves, navigation) ? moves[navigation] : undefined;
      if (!move) throw new StepFailure(`vorn does not know how to navigate "${navigation}".`);
      run.beginToAct();
      await load(run, driver.url(), move);
      return navigation === 'reload' ? 'Loaded the page again.' : `Went ${navigation}.`;
    },

    set_viewport: async ({ size = {} }, run) => {
      const { width, height } = await setPageSize(run, size);
      return `The page is ${width} pixels wide and ${height} high.`;
    },

    wait: async ({ milliseconds }, run) => {
      await run.pause(milliseconds);
      return `Waited for ${milliseconds / 1000} seconds.`;
    },

    echo: async ({ value }, run) => textForLog(value, run.session.variables),

    await_uploads: async (_descriptor, run) => {
      await run.until(
        async () => run.session.browser.uploads.areOver(),
        over => over,
        run.patience.find,
      );
      if (!run.session.browser.uploads.areOver())
        throw new StepFailure('The uploads of the page take too long.');
      return 'No upload is under way.';
    },
  };

const visitMs = ({ session }: StepRun) => session.options.visitUrlTimeout ?? defaultVisitMs;

/** Variables may have given an address that no step could be saved with. */
function completeAddress(url: string): string {
  try {
    return VisitUrlStep.normalizeUrl(url);
  } catch (error) {
    throw new StepFailure(`Could not open the page: ${messageOf(error)}.`);
  }
}

async function load(run: StepRun, address: string, go: () => Promise<unknown>): Promise<void> {
  const { browser } = run.session;
  const page = run.frame.page();
  const downloads = browser.downloads.all().length;
  let isThere = false;
  const see = (frame: Frame) => {
    isThere ||= frame === page.mainFrame();
  };
  browser.on(BrowserEvent.FrameNavigated, see);
  try {
    await go();
  } catch (error) {
    run.goOn();
    const message = messageOf(error);
    if (/ERR_ABORTED/.test(message)) {
      // An address may lead to a download, or on to another one. Else the page is still the one from before.
      const goesOn = () => isThere || browser.downloads.all().length > downloads || undefined;
      if (await soon(goesOn, answerMs)) return;
      throw new StepFailure(`Could not open ${shownAddress(address)}: the server gives no page.`);
    }
    // One slow part of a page does not keep anybody from using the rest.
    if (isThere && /timeout/i.test(message)) return;
    throw new StepFailure(explainUnopened(address, message));
  } finally {
    browser.off(BrowserEvent.FrameNavigated, see);
  }
  run.session.pageFrameContext.currentFrame = run.frame.page().mainFrame();
}
