import type { DeviceEmulation } from '../api/models/index.ts';
import type { PageInteractionSpeed } from '../find/index.ts';
import { type LegacyVariable, uuidV4 } from '../model/page/index.ts';
import type { StoredFlow } from '../model/steps/script/index.ts';
import type { FeatureFlags, TestCredentials, TestEnvironment, TestJourney } from './contract.ts';

/** What a session or run knows before its browser starts. */
export class TestContext {
  credentials: TestCredentials | undefined;
  environment: TestEnvironment | undefined;
  highlightElements = false;
  /** The page's console lines do not reach the log. */
  shadowUserConsoleLogs = true;
  extraHttpHeaders: Record<string, string> = {};
  /** The service keeps the mails of a session's mailboxes under it. */
  mailboxContextId: string;

  constructor(
    readonly journey: TestJourney,
    readonly startUrl: string,
    /** Variables that exist from the start. */
    readonly variables: readonly LegacyVariable[] = [],
    /** Reusable flows that steps may run, beside those that the service has. */
    readonly flows: readonly (StoredFlow & { id?: string; invariant_id?: string })[] = [],
    readonly deviceEmulation?: DeviceEmulation | undefined,
    /** The how manieth attempt at the same run this is; the first is 0. */
    readonly attempt = 0,
    readonly runId?: string | undefined,
    readonly parentRunId = '',
    readonly findImplementationVersion?: unknown,
    readonly pageInteractionSpeed?: PageInteractionSpeed | undefined,
    readonly accountFeatures: FeatureFlags = {},
    readonly labsFeatures: FeatureFlags = {},
  ) {
    this.mailboxContextId = (runId || parentRunId || uuidV4()).slice(0, 8);
  }

  /** The element that a step acts on is marked in the page for a moment. */
  setHighlightElements(on: boolean): void {
    this.highlightElements = on;
  }

  setShadowUserConsoleLogs(on: boolean): void {
    this.shadowUserConsoleLogs = on;
  }

  setExtraHttpHeaders(headers: Record<string, string>): void {
    this.extraHttpHeaders = headers;
  }
}
