import type { Page, StepExecutor } from '../../execution/contract.ts';
import { currentFrameOf } from './execution-place.ts';

/** The page may ask for a file a little after the press that the step was about. */
const afterStepMs = 1000;

let steps = 0;
const kept = new Set<Page>();

/** A page that has gone needs neither. */
const keepClosed = (page: Page, enabled: boolean) =>
  page.makeCDPCall('Page.setInterceptFileChooserDialog', { enabled }).catch(() => {});

/**
 * While a step runs nobody is there to choose a file: the window that asks for one would stay open, and the step that
 * gives the page its files comes by itself. Gives what ends it.
 */
export function keepFileChoosersClosed(executor: StepExecutor): () => void {
  const page = currentFrameOf(executor)?.page();
  if (page && !kept.has(page)) void keepClosed(page, true);
  if (page) kept.add(page);
  steps++;
  return () => {
    setTimeout(() => {
      steps--;
      if (steps) return;
      for (const each of kept) void keepClosed(each, false);
      kept.clear();
    }, afterStepMs).unref();
  };
}
