import { createFrameHost } from '../page-host/frame-host.ts';
import { findHostGlobal } from './contract.ts';

// Whoever needs it first may come while it is being put in ahead; what it has found must not be lost.
if (!(findHostGlobal in globalThis)) Object.assign(globalThis, { [findHostGlobal]: createFrameHost() });
