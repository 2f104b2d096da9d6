import type { Middleware } from 'redux';
import { trainerPorts } from '../host/ports.ts';
import type { StoreAction } from '../store/action.ts';
import { stampAction } from '../store/stamps.ts';
import { StoreSyncChannel } from '../store/sync-channels.ts';

/** Sends every action that is not local to every window as well, the one that it came from included. */
export const customVornForwardToRenderer: Middleware = () => next => dispatched => {
  if (typeof dispatched === 'function') return next(dispatched);
  const action = dispatched as StoreAction;
  const stamp = stampAction(action);
  if (action.meta?.scope !== 'local' || action.meta.overrideLocal) {
    const copy: StoreAction = {
      ...action,
      meta: { ...action.meta, scope: 'local', ...(action.overrideLocal && { overrideLocal: true }) },
    };
    for (const page of trainerPorts().store.topLevelPages()) {
      if (!page.isDestroyed()) page.send(StoreSyncChannel.ACTION, copy, stamp);
    }
  }
  return next(action);
};
