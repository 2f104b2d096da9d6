import { desktop } from '../desktop.ts';
import { authTimeLeftInSeconds } from '../main/authenticator.ts';
import { shell } from '../main/state.ts';
import { translate } from '../texts/translate.ts';
import { reasonOf, showDialogOnAppViewToUser, showErrorMessageBoxToUser } from '../windows/dialogs.ts';
import { handleParsedUrlProtocolPayload } from './act-on-link.ts';
import {
  getProtocolByEnv,
  getUrlOptions,
  isAuthCodeLinkOptions,
  isOpenLinkOptions,
  type ParsedLink,
  UrlProtocolActionType,
} from './url-scheme.ts';

/** A link that creates or edits a test, until somebody has logged in. */
let waiting: ParsedLink | undefined;
let beingActedOn: ParsedLink | undefined;

/** The link that the process was started with: one that was acted on is not acted on again. */
let startLink: ParsedLink | undefined;
const actedOn = new WeakSet<ParsedLink>();

const authExpired = (secondsLeft: number): boolean => secondsLeft <= 0;

function showAuthExpiredDialog(): void {
  showDialogOnAppViewToUser(translate('login:expired.title'), translate('login:expired.text'));
}

function isAppStateReadyForAction(): boolean {
  if (!authExpired(authTimeLeftInSeconds())) return true;
  showAuthExpiredDialog();
  return false;
}

/** Acts on a link, or keeps it until the next log-in. Never rejects. */
export async function checkAuthAndMaybeCacheUrlProtocolRequest(
  input: string | readonly string[],
): Promise<void> {
  const isExpired = authExpired(authTimeLeftInSeconds());
  const link = parse(input);
  if (!link) {
    // Most starts have no arguments at all, and nothing is wrong with them.
    if (!input.length) return;
    const shown = [input]
      .flat()
      .join(' ')
      .replace(/([?&][^=&\s]+)=[^&\s]*/g, '$1=');
    console.warn(`Attempted to open vorn desktop app with URL protocol, invalid link found: ${shown}`);
    return;
  }
  if (actedOn.has(link)) return;
  try {
    if (isAuthCodeLinkOptions(link.params)) return await actOn(link);
    if (shell.appIsReady && isExpired) showAuthExpiredDialog();
    if (isOpenLinkOptions(link.params) || (shell.appIsReady && !isExpired)) await actOn(link);
    else waiting = link;
  } catch (error) {
    tellFailure('error:link.title', error);
  }
}

/** Called after every log-in. */
export async function maybeActOnCachedCreateEditSession(): Promise<void> {
  const link = waiting;
  if (!link || link === beingActedOn || !isAppStateReadyForAction()) return;
  beingActedOn = link;
  try {
    await actOn(link);
  } catch (error) {
    tellFailure('error:link.startup.title', error);
  } finally {
    beingActedOn = undefined;
    // Another link may have come meanwhile.
    if (waiting === link) waiting = undefined;
  }
}

interface PerformanceTest {
  testId: string;
  workspaceId: string;
  branchName?: string;
}

/** For hosts that list performance tests. */
export function editPerformanceTest({
  branchName = 'master',
  testId,
  workspaceId,
}: PerformanceTest): Promise<void> {
  const branch = encodeURIComponent(branchName).replaceAll('%2F', '/');
  const appPath = `/workspaces/${workspaceId}/train/tests/${testId}/edit?branch=${branch}`;
  return handleParsedUrlProtocolPayload({
    urlAction: UrlProtocolActionType.openLink,
    params: { appPath, workspaceId },
  });
}

function parse(input: string | readonly string[]): ParsedLink | undefined {
  if (input !== desktop().argv) return getUrlOptions(input, getProtocolByEnv());
  startLink ??= getUrlOptions(input, getProtocolByEnv());
  return startLink;
}

function actOn(link: ParsedLink): Promise<void> {
  actedOn.add(link);
  return handleParsedUrlProtocolPayload(link);
}

function tellFailure(title: string, error: unknown): void {
  console.error('Error opening vorn desktop app link', error);
  showErrorMessageBoxToUser(translate(title), translate('error:link.detail', { reason: reasonOf(error) }));
}
