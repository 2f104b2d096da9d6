import type { StepExecutor } from '../../execution/contract.ts';

/** The page may ask for a file a little after the press that the step was about. */
const afterStepMs = 1000;

let steps = 0;

/**
 * While a step runs nobody is there to choose a file: the window that asks for one would stay open, and the step that
 * gives the page its files comes by itself. Gives what ends it.
 */
export function keepFileChoosersClosed(executor: StepExecutor): () => void {
  const page = executor.getPageFrameContext().getCurrentFrame().page();
  const intercept = (enabled: boolean) =>
    page.makeCDPCall('Page.setInterceptFileChooserDialog', { enabled }).catch(() => {});
  steps++;
  void intercept(true);
  return () => {
    setTimeout(() => {
      steps--;
      if (!steps) void intercept(false);
    }, afterStepMs).unref();
  };
}
