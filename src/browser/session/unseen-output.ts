import type { DesktopWindow } from '../../platform/index.ts';
import { desktop } from '../../shell/desktop.ts';
import { clearLocalRunOutput } from '../../trainer/store/slices/output.ts';
import { dispatch } from '../../trainer/store/store.ts';

/** What a run or session has said, and its reports, are kept until the last window that shows them has closed. */
export function forgetOnceUnseen(runId: string): void {
  const shows = (window: DesktopWindow) => !window.isDestroyed() && window.page.url().includes(runId);
  const window = desktop().allWindows().find(shows);
  if (window) window.on('closed', () => forgetOnceUnseen(runId));
  else dispatch(clearLocalRunOutput(runId));
}
