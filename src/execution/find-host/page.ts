import { findHostGlobal } from './contract.ts';
import { createFindHost } from './find-host.ts';

Object.assign(globalThis, { [findHostGlobal]: createFindHost() });
