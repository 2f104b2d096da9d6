import dns from 'node:dns';
import type { LookupFunction } from 'node:net';
import { Agent, setGlobalDispatcher } from 'undici';

/** Every name below "localhost" is this machine, as browsers have it; few systems know these names themselves. */
export const lookup: LookupFunction = (name, options, callback) =>
  dns.lookup(/\.localhost\.?$/i.test(name) ? 'localhost' : name, options, callback);

/** So that the requests of tests reach what the test browser reaches. */
export const reachLocalhostNames = (): void => setGlobalDispatcher(new Agent({ connect: { lookup } }));
