/*
 * Turns the outcome of an accessibility check into a stored report and a line in the run's output
 * that links to it. The report is stored under a fresh id together with the run's id, and the link
 * is built from the same two ids, so the output line and the optional window lead to one path. An
 * error on the way ends in the console and does not reach the caller.
 */
import { uuidV4 } from '../../model/page/index.ts';
import { RendererType } from '../../shell/channels/local-pages.ts';
import { makeMainPath } from '../../shell/channels/routes.ts';
import { i18n, translate } from '../../shell/texts/translate.ts';
import { createNewAppWindow } from '../../shell/windows/app-window.ts';
import { setAccessibilityResults } from '../../trainer/store/actions/accessibility.ts';
import {
  addLogLineToLocalRunOutput,
  LocalRunStatus,
  setLocalRunStatus,
} from '../../trainer/store/slices/output.ts';
import { dispatch, getState } from '../../trainer/store/store.ts';
import { getCurrentParentRunId } from '../control/test-browser.ts';

/** What an accessibility check found, as its step hands it over. */
interface AccessibilityCheckResult {
  checkEngineResults: unknown;
}

const generateAccessibilityPathLink = (reportId: string, runId = getCurrentParentRunId()): string =>
  makeMainPath(`accessibility/${runId}/${reportId}`);

function createAccessibilityReportWindow(path: string): void {
  // Some locales put a narrow no-break space before the day period; `\s` matches it too, so the
  // title reads like "3:05:09 pm" with ordinary spacing.
  const time = new Date().toLocaleTimeString(i18n.language).replace(/\s/g, ' ').toLowerCase();
  createNewAppWindow({
    path,
    width: 900,
    height: 500,
    minWidth: 500,
    minHeight: 400,
    showFrame: true,
    hideMenuBarOnWindows: true,
    title: `${translate('common:window.accessibility')} - ${time}`,
  });
}

/** Keeps the report with its run, whose output leads to it. The session or run goes on whatever happens here. */
export function handleAccessibilityResults(
  result: AccessibilityCheckResult | undefined,
  opensReport = false,
  runId = getCurrentParentRunId() ?? '',
): void {
  try {
    // Goes straight to the catch below: without a result nothing is stored, no line is added and
    // no window opens.
    if (!result) throw new Error('Cannot render accessibility check results, no result supplied');
    const reportId = uuidV4();
    // Nobody else makes the record of a training session, and without it the report would be lost.
    if (!getState().output.localRuns[runId]) {
      dispatch(setLocalRunStatus(runId, LocalRunStatus.Running, true));
    }
    // Taken once, so that the stored report and its output line carry the same time.
    const timestamp = Date.now();
    dispatch(setAccessibilityResults(reportId, result.checkEngineResults, runId, timestamp));
    const link = generateAccessibilityPathLink(reportId, runId);
    const pathLink = { link, renderer: RendererType.AccessibilityReport };
    // An empty list gives 0, while results without a list give undefined, which keeps "none found"
    // apart from "not known".
    const problems = (result.checkEngineResults as { violations?: unknown[] }).violations?.length;
    const line = { logLine: 'View accessibility check results', timestamp, pathLink, problems };
    dispatch(addLogLineToLocalRunOutput(line, runId));
    if (opensReport) createAccessibilityReportWindow(link);
  } catch (error) {
    console.error('Could not handle accessibility check results', error);
  }
}
