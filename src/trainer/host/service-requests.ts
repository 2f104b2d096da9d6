import { isConflict, isRefusal, statusOf } from '../../api/client/failure-status.ts';
import type { Test } from '../../api/models/index.ts';
import { isHeldBy } from '../../api/models/own-write.ts';
import type { Flow } from '../../model/steps/index.ts';
import { sleep } from '../../shell/config/retries.ts';
import { RequestFailedError, type RequestMethod, type ServiceRequest } from '../../shell/http/requests.ts';
import { trainerPorts } from './ports.ts';
import { prepareVersionedEntityForUpdate } from './versioned-entity.ts';

/** With it the service tells the version that an entity has from now on. */
const ENTITY_VERSION_HEADER = 'etag';

export const PRECONDITION_FAILURE_ERROR_CODE = 412;
export const UNAUTHORIZED_ERROR_CODE = 401;
export const FORBIDDEN_ERROR_CODE = 403;
export const NOT_FOUND_ERROR_CODE = 404;

const MAX_RETRIES = 3;
const FIRST_PAUSE_MS = 500;
/** Whoever waits for a service that keeps silent hears of it after one more try. */
const LONGEST_TRYING_MS = 90_000;

type Headers = Record<string, string>;

/** `written` is where an entity can be read that the request changes. */
async function withRetries<Answer>(
  request: ServiceRequest,
  isFinal: (error: unknown) => boolean,
  written?: string,
): Promise<Answer> {
  let wasUnanswered = false;
  const begin = performance.now();
  for (let retry = 1; ; retry++) {
    try {
      return await trainerPorts().service.makeRequest<Answer>(request);
    } catch (error) {
      const saved =
        wasUnanswered &&
        isConflict(error) &&
        written &&
        (await readOwnWrite<Answer & object>(request, written));
      if (saved) return saved;
      wasUnanswered ||= !isRefusal(error);
      const isLate = performance.now() - begin > LONGEST_TRYING_MS;
      if (retry > MAX_RETRIES || isLate || isFinal(error)) throw error;
      await sleep(FIRST_PAUSE_MS * 2 ** (retry - 1));
    }
  }
}

/**
 * A write may be in the way of its own repetition: the service has carried it out, and only the answer was lost. When
 * that cannot be found out it is a conflict, about which the user decides.
 */
async function readOwnWrite<Entity extends object>(
  { body, headerHandler }: ServiceRequest,
  written: string,
): Promise<Entity | undefined> {
  const reading: ServiceRequest = {
    baseUrl: written,
    method: 'GET',
    ...(headerHandler && { headerHandler }),
  };
  const saved = await withRetries<Entity>(reading, isRefusal).catch(() => undefined);
  return saved && isHeldBy(saved, body as object) ? saved : undefined;
}

/** Every try gets the same answer when the service refuses, so there is one. */
function makeRequestWithRetryAndBail<Answer>(
  path: string,
  body?: unknown,
  token?: string,
  method?: RequestMethod,
  extraHeaders?: Headers,
  headerHandler?: (headers: Headers) => void,
  written?: string,
): Promise<Answer> {
  const request: ServiceRequest = {
    baseUrl: path,
    body,
    ...(token && { idToken: token }),
    ...(method && { method }),
    ...(extraHeaders && { extraHeaders }),
    ...(headerHandler && { headerHandler }),
  };
  // When only the answer was lost, a second try would create the same thing once more.
  const isCreation = method === 'POST' || (!method && body !== undefined);
  const isFinal = (error: unknown) => {
    if (!isRefusal(error)) return isCreation;
    const { message } = error as Error;
    console.error(`Bailing on request retry strategy with a 4XX error: [${statusOf(error)}] - ${message}`);
    return true;
  };
  return withRetries(request, isFinal, written);
}

export const makeRequestWithRetry = <Answer>(
  path: string,
  body?: unknown,
  token?: string,
  method?: RequestMethod,
): Promise<Answer> => makeRequestWithRetryAndBail(path, body, token, method);

/** A name as it stands, but for what would end the parameter or change the name on its way. */
const withBranch = (path: string, parameter: string, branchName?: string): string =>
  branchName ? `${path}?${parameter}=${branchName.replace(/[%#&+]/g, encodeURIComponent)}` : path;

const toWrite = (path: string, branchName?: string) => withBranch(path, 'branch', branchName);
const toRead = (path: string, branchName?: string) => withBranch(path, 'sourceControlTag', branchName);

const versionIn = (headers: Headers): string | undefined => headers[ENTITY_VERSION_HEADER];

/** What the service has stored has an id. Any other answer tells nothing of what has become of the request. */
export function storedRecord<Entity extends { id?: string | null }>(answer: Entity | undefined): Entity {
  if (answer?.id) return answer;
  throw new RequestFailedError('The answer holds no record of the service', 0);
}

/** A test as it is on the branch, with its version. */
export async function readJourney(
  testId: string,
  branchName?: string,
): Promise<{ journey: Test; entityVersion: string | undefined }> {
  let entityVersion: string | undefined;
  const journey = await makeRequestWithRetryAndBail<Test>(
    toRead(`/test/journey/${encodeURIComponent(testId)}`, branchName),
    undefined,
    undefined,
    'GET',
    undefined,
    headers => {
      entityVersion = versionIn(headers);
    },
  );
  return { journey: storedRecord(journey), entityVersion };
}

export interface FlowUpdateRecord {
  update_type: 'create' | 'update';
  /** The version that the change was made to; another one on the service is not overwritten. */
  e_tag?: string | undefined;
  flow: Flow;
  tracking_id: string;
}

export interface SavedFlow {
  flow: Flow;
  tracking_id: string;
  entityVersion?: string | undefined;
}

/**
 * Writes the flows of a test side by side and gives their answers in the same order. `keep` hears of every flow that
 * has been written, also when others fail.
 */
export async function createAndUpdateNonReusableFlows(
  updates: readonly FlowUpdateRecord[],
  branchName?: string,
  keep: (saved: SavedFlow) => void = () => {},
): Promise<SavedFlow[]> {
  const saved = new Map<FlowUpdateRecord, SavedFlow>();
  // New flows come first: steps that go over into one stay in the stored test when it can't be made.
  for (const type of ['create', 'update']) {
    const due = updates.filter(({ update_type }) => update_type === type);
    const writes = await Promise.allSettled(due.map(update => writeFlow(update, branchName)));
    for (const [at, write] of writes.entries()) {
      if (write.status === 'rejected') continue;
      saved.set(due[at]!, write.value);
      keep(write.value);
    }
    for (const write of writes) if (write.status === 'rejected') throw write.reason;
  }
  return updates.map(update => saved.get(update)!);
}

async function writeFlow(
  { update_type, e_tag, flow, tracking_id }: FlowUpdateRecord,
  branchName?: string,
): Promise<SavedFlow> {
  const path = flow.id ? `/v1/flows/${encodeURIComponent(flow.id)}` : '/v1/flows';
  let entityVersion: string | undefined;
  const saved = await makeRequestWithRetryAndBail<Flow>(
    toWrite(path, branchName),
    flow,
    undefined,
    update_type === 'update' ? 'PATCH' : 'POST',
    e_tag ? { 'If-Match': e_tag } : undefined,
    headers => {
      entityVersion = versionIn(headers);
    },
    toRead(path, branchName),
  );
  return { flow: storedRecord(saved), tracking_id, entityVersion };
}

type TakeVersion = (entityVersion: string | undefined) => void;

/** Writes a test that the service has, unless it has become another one since the given version. */
export async function updateJourney(
  journey: Partial<Test>,
  branchName?: string,
  entityVersion?: string,
  takeVersion: TakeVersion = () => {},
): Promise<Test> {
  const path = `/v1/test/journey/${encodeURIComponent(journey.id ?? '')}`;
  const request: ServiceRequest = {
    baseUrl: toWrite(path, branchName),
    method: 'PATCH',
    body: prepareVersionedEntityForUpdate(journey),
    ...(entityVersion && { extraHeaders: { 'If-Match': entityVersion } }),
    headerHandler: headers => takeVersion(versionIn(headers)),
  };
  const final = [PRECONDITION_FAILURE_ERROR_CODE, UNAUTHORIZED_ERROR_CODE, FORBIDDEN_ERROR_CODE];
  const isFinal = (error: unknown) => final.includes(statusOf(error) ?? 0);
  return storedRecord(await withRetries<Test>(request, isFinal, toRead(path, branchName)));
}

export const createJourney = async (
  journey: Partial<Test>,
  branchName: string | undefined,
  takeVersion: TakeVersion,
): Promise<Test> =>
  storedRecord(
    await makeRequestWithRetryAndBail<Test>(
      toWrite('/test/journeys', branchName),
      journey,
      undefined,
      'POST',
      undefined,
      headers => takeVersion(versionIn(headers)),
    ),
  );
