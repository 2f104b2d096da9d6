import { createFrameHost } from '../page-host/frame-host.ts';
import { findHostGlobal } from './contract.ts';

Object.assign(globalThis, { [findHostGlobal]: createFrameHost() });
