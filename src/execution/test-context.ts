import type { DeviceEmulation } from '../api/models/index.ts';
import type { PageInteractionSpeed } from '../find/index.ts';
import { type LegacyVariable, uuidV4 } from '../model/page/index.ts';
import type { StoredFlow } from '../model/steps/script/index.ts';
import type { FeatureFlags, TestCredentials, TestEnvironment, TestJourney } from './contract.ts';

/** What is known of a test when its session or run begins. */
interface Beginning {
  journey?: TestJourney;
  startUrl: string;
  /** Variables that exist from the start. */
  variables?: readonly LegacyVariable[];
  /** Reusable flows that steps may run, beside those that the service has. */
  flows?: readonly (StoredFlow & { id?: string; invariant_id?: string })[];
  deviceEmulation?: DeviceEmulation | undefined;
  /** Of a run; a training session has none. */
  runId?: string;
  parentRunId?: string;
  findImplementationVersion?: unknown;
  pageInteractionSpeed?: PageInteractionSpeed;
  accountFeatures?: FeatureFlags;
  labsFeatures?: FeatureFlags;
  credentials?: TestCredentials | undefined;
  environment?: TestEnvironment | undefined;
}

/** What a session or run knows before its browser starts. */
export class TestContext {
  readonly journey: TestJourney;
  readonly startUrl: string;
  readonly variables: readonly LegacyVariable[];
  readonly flows: NonNullable<Beginning['flows']>;
  readonly deviceEmulation: DeviceEmulation | undefined;
  readonly runId: string | undefined;
  readonly parentRunId: string;
  readonly findImplementationVersion: unknown;
  readonly pageInteractionSpeed: PageInteractionSpeed | undefined;
  readonly accountFeatures: FeatureFlags;
  readonly labsFeatures: FeatureFlags;
  credentials: TestCredentials | undefined;
  environment: TestEnvironment | undefined;
  highlightElements = false;
  /** The page's console lines do not reach the log. */
  shadowUserConsoleLogs = true;
  extraHttpHeaders: Record<string, string> = {};
  /** The service keeps the mails of a session's mailboxes under it. */
  mailboxContextId: string;

  constructor(test: Beginning) {
    this.journey = test.journey ?? {};
    this.startUrl = test.startUrl;
    this.variables = test.variables ?? [];
    this.flows = test.flows ?? [];
    this.deviceEmulation = test.deviceEmulation;
    this.runId = test.runId;
    this.parentRunId = test.parentRunId ?? '';
    this.findImplementationVersion = test.findImplementationVersion;
    this.pageInteractionSpeed = test.pageInteractionSpeed;
    this.accountFeatures = test.accountFeatures ?? {};
    this.labsFeatures = test.labsFeatures ?? {};
    this.credentials = test.credentials;
    this.environment = test.environment;
    this.mailboxContextId = (this.runId || this.parentRunId || uuidV4()).slice(0, 8);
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
