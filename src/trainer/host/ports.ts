import type { VornApiWrapper } from '../../api/client/index.ts';
import type { FlowItem, StepIndex, TrainerStep } from '../../model/steps/index.ts';
import type { PdfDownloadRequest } from '../../shell/http/pdf-download.ts';
import type { ServiceRequest } from '../../shell/http/requests.ts';
import type { AnalyticsRecord, StoreAction } from '../store/action.ts';
import type { ReplayResponse } from '../store/replay-response.ts';
import type { AuthResult } from '../store/slices/auth.ts';
import type { PageCookie } from '../store/slices/selections.ts';

/** The page of one window. */
export interface PageRef {
  id: number;
  send(channel: string, ...payload: unknown[]): void;
  isDestroyed(): boolean;
}

/** The channels between the main store and the windows. */
export interface StorePort {
  /** Answers a blocking request with the text that `reply` gives. */
  onSync(channel: string, reply: (asked: unknown) => string): void;
  on(channel: string, listener: (action: StoreAction, from: PageRef) => void): void;
  /** The promise, or its rejection, reaches the window that asked. */
  handle(channel: string, handler: (action: StoreAction) => Promise<unknown>): void;
  /** Of the application's windows only: no embedded views, no developer tools. */
  topLevelPages(): PageRef[];
}

/** What the session asks of the test browser. */
export interface TestBrowserPort {
  /** Runs a step in the current page and frame, with the session's variables going in and out. */
  runStep(step: TrainerStep, findOnly: boolean): Promise<ReplayResponse>;
  /** At the end of a run. Gives what its last step has led to where that says more of the step than is known. */
  finishSteps(): Promise<ReplayResponse | undefined>;
  shortCircuitActiveStepsToPauseFaster(): Promise<void>;
  shortCircuitStepRetries(): void;
  setShortCircuitingOfStepExecution(flag: boolean): void;
  /** Opens the item's address in a new tab, tracks the tab and records the item. Never rejects. */
  recordStepWithOpenTabAction(
    request: { flowItem: FlowItem; flowItemIndex?: StepIndex; isMobile?: boolean },
    done?: () => void,
  ): Promise<void>;
  /** Of the page shown now; empty without one. */
  address(): Promise<string>;
  /** The browser's cookies for the page shown now. */
  cookies(): Promise<PageCookie[]>;
  /** What is at an address that only the current page knows ("blob:"). */
  readFromPage(address: string): Promise<Uint8Array>;
}

/** The hosted service, as the current log-in reaches it. */
interface ServicePort {
  api(): Promise<VornApiWrapper>;
  /** Gives the answer's body; fails with a `RequestFailedError`. */
  makeRequest<Answer>(request: ServiceRequest): Promise<Answer>;
  /** Fetches a PDF again that the test browser has shown. */
  downloadPdfFile(request: PdfDownloadRequest): Promise<Uint8Array>;
  /** To a signed address, which takes no token. */
  uploadBytes(request: {
    url: string;
    bytes: Uint8Array;
    contentType?: string;
    onProgress?: (progress: { loaded: number; total: number }) => void;
  }): Promise<void>;
}

/** The hosted web application in the main window. */
interface WebApplicationPort {
  /** Posts a message to its page; the message's `action` is a `TrainerMessageToUiAction`. */
  post(message: { action: string; [field: string]: unknown }): void;
  focus(): void;
}

/** The window of the running session. */
interface TrainerWindowPort {
  /** False: there is no trainer window, and nothing was sent. */
  send(channel: string, payload: unknown): boolean;
  focus(): void;
  /** The first screen of a window is shown; mostly it is not the trainer's. */
  uiLoaded(): void;
  /** Ends the session: closes the trainer window and the test browser. */
  closeSession(): Promise<void>;
  /** Opens or closes one of the secondary windows, by its channel message. */
  openSecondaryWindow(message: string, path?: string): void;
  closeSecondaryWindow(message: string): void;
}

interface DownloadFolderPort {
  /** Fetches an address into the cache of uploads and gives the local copy's path. */
  fetchUpload(url: string, file: { id: string; name: string }): Promise<string>;
}

/** A host that drives sessions from a command line. */
interface CliPort {
  postMessage(message: object): void;
}

/** The identity provider's web client, only where somebody logs in through the trainer itself. */
export interface IdentityClient {
  login(
    credentials: { realm: string; username: string; password: string; scope: string },
    done: (error: unknown, result?: AuthResult) => void,
  ): void;
  popupAuthorize(
    request: { connection: string; scope: string },
    done: (error: unknown, result?: AuthResult) => void,
  ): void;
}

/** All that the trainer core needs of the rest of the main process. */
export interface TrainerPorts {
  store: StorePort;
  testBrowser: TestBrowserPort;
  service: ServicePort;
  webApplication: WebApplicationPort;
  trainerWindow: TrainerWindowPort;
  downloadFolder: DownloadFolderPort;
  /** What the user has set for the trainer. */
  trainerSettings(): { ignoreIframes?: boolean; autoscroll?: boolean };
  /** Once for each action that carries an analytics record. */
  track(event: AnalyticsRecord['eventPayload']): void;
  cli?: CliPort;
  createIdentityClient?(options: {
    clientID: string;
    domain: string;
    responseType: string;
    redirectUri?: string;
  }): IdentityClient;
}

let ports: TrainerPorts | undefined;

export function setTrainerPorts(next: TrainerPorts | undefined): void {
  ports = next;
}

export function trainerPorts(): TrainerPorts {
  if (!ports) throw new Error('The trainer core has not been started in this process.');
  return ports;
}
