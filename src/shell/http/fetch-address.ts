import type { Fetch } from '../../api/client/index.ts';
import { getVornApiClient } from './service-client.ts';

/** For addresses that need no log-in, or bring their own: with the network, proxy and certificate settings as they are now. */
export const fetchAddress: Fetch = (url, init) => getVornApiClient().fetchAddress(url, init);
