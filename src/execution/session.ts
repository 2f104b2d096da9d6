import type { LegacyVariable, NamespaceMap } from '../model/page/index.ts';
import type { ChromeBrowser } from './chrome/chrome-browser.ts';
import type { ExecutionContext, LaunchOptions, PdfServerContext, ServiceAccess } from './contract.ts';
import type { HealedElements } from './finding/healed.ts';
import type { LearnedElements } from './finding/learned.ts';
import type { HeldTarget, Target } from './finding/target.ts';
import type { Point } from './page-host/contract.ts';
import type { FrameHosts } from './pages/frame-hosts.ts';
import type { PageFrames } from './pages/page-frame-context.ts';
import type { TestContext } from './test-context.ts';

/** What the steps of a session have in common. */
export interface Session extends ExecutionContext {
  browser: ChromeBrowser;
  pageFrameContext: PageFrames;
  variables: NamespaceMap<LegacyVariable>;
  pdfServerContext: PdfServerContext;
  context: TestContext;
  options: LaunchOptions;
  hosts: FrameHosts;
  service: ServiceAccess | undefined;
  learned: Promise<LearnedElements>;
  healed: HealedElements;
  /** Steps are tried once only. */
  retriesAreOff: boolean;
  /** What a click and hold has taken and no release has let go. */
  held: HeldTarget | undefined;
  /** Where and when the last press was. */
  pressed: { point: Point; at: number } | undefined;
  /** When the step before the running one was carried out. */
  lastStep: { begunAt: number; endedAt: number; hasActed: boolean };
  /** When the pointer last went over something for its own sake. */
  hoveredAt: number;
  /** When the last letter was written. */
  wroteAt: number;
  /** Where the last step has written, by the recorded element's own id. */
  written: { uuid: string; target: Target } | undefined;
  /** Downloads that a step has checked; the next one is about another. */
  checkedDownloads: Set<string>;
  /** A download that was not as expected, and when: the same step may be played again once it has been mended. */
  refusedDownload: { guid: string; at: number } | undefined;
}
