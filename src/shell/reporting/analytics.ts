import { randomUUID } from 'node:crypto';
import type { Analytics } from '@segment/analytics-node';
import type { RequestSettings } from '../../api/client/index.ts';
import { ANALYTICS_WRITE_KEY } from '../config/constants.ts';
import { fetchAddress } from '../http/fetch-address.ts';

export enum TrackableEvent {
  AuthExpireWarningShown = 'AuthExpireWarningShown',
  TroubleShootingMenu = 'TroubleShootingMenu',
  MobilePageSourceTimeout = 'MobilePageSourceTimeout',
}

interface TrackedUser {
  id?: string;
  name?: string;
  email?: string;
}

const flushIntervalMs = 500;
const anonymousId = randomUUID();

let userId: string | undefined;
let client: Promise<Analytics> | undefined;

/** Usage events are told to nobody where no key for them is configured. */
export function trackEvent(
  event: TrackableEvent | string,
  properties: Record<string, unknown> = {},
  integrations?: Record<string, boolean>,
): void {
  use(analytics =>
    analytics.track({ ...identity(), event, properties, ...(integrations && { integrations }) }),
  );
}

/** Later events belong to this person. */
export function setCurrentUser({ id, name, email }: TrackedUser): void {
  userId = id;
  if (id) use(analytics => analytics.identify({ userId: id, anonymousId, traits: { name, email } }));
}

const identity = () => (userId ? { userId, anonymousId } : { anonymousId });

function use(work: (analytics: Analytics) => void): void {
  if (!ANALYTICS_WRITE_KEY) return;
  client ??= connect();
  client.then(work).catch(error => console.warn('Usage analytics are not available', error));
}

async function connect(): Promise<Analytics> {
  const { Analytics } = await import('@segment/analytics-node');
  const analytics = new Analytics({
    writeKey: ANALYTICS_WRITE_KEY,
    flushInterval: flushIntervalMs,
    httpClient: (url, init) => fetchAddress(String(url), init as RequestSettings),
  });
  analytics.on('error', error => console.debug('Usage analytics could not be sent', error));
  return analytics;
}
