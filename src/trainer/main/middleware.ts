import type { Middleware } from 'redux';
import { messageOf, RollbarUtil } from '../../model/page/index.ts';
import { trainerPorts } from '../host/ports.ts';
import {
  type BackgroundRequest,
  type Dispatch,
  isBackgroundRequest,
  type StoreAction,
} from '../store/action.ts';
import { answerTo } from '../store/background-requests.ts';
import { trainerConfiguration } from '../store/configuration.ts';
import { getRootPath } from '../store/navigation.ts';
import { setIsOnRootPath } from '../store/slices/main-ui.ts';
import { NAVIGATION_REQUEST_MESSAGE } from '../store/sync-channels.ts';

/** Types only: the fields hold tokens, credentials and the values of variables. */
export const logActions: Middleware = () => next => action => {
  if (trainerConfiguration.STORE_LOGGER) console.debug(`Store: ${(action as StoreAction).type}`);
  return next(action);
};

export const trackAnalytics: Middleware = () => next => action => {
  const analytics = (action as StoreAction).meta?.analytics;
  if (analytics) trainerPorts().track(analytics.eventPayload);
  return next(action);
};

/** The route that an action carries is shown once the action is applied. */
export const showRequestedRoute: Middleware =
  ({ dispatch }) =>
  next =>
  action => {
    const { navigationRequest, ...bare } = action as StoreAction;
    if (!navigationRequest) return next(action);
    const result = next(bare);
    dispatch(setIsOnRootPath(navigationRequest.path === getRootPath()));
    trainerPorts().trainerWindow.send(NAVIGATION_REQUEST_MESSAGE, navigationRequest);
    return result;
  };

/** Runs the handler of a background request in the request's place; no slice sees the request. */
export const carryOutRequests: Middleware =
  ({ dispatch }) =>
  next =>
  action => {
    const request = action as StoreAction;
    if (!isBackgroundRequest(request)) return next(action);
    const result = carryOut(request, dispatch as Dispatch);
    // Whoever does not wait for the result would otherwise leave a failure without an owner.
    result.catch(error => RollbarUtil.warn(`${nameOf(request)} failed: ${messageOf(error)}`));
    return result;
  };

async function carryOut(request: BackgroundRequest, dispatch: Dispatch): Promise<unknown> {
  const handler = answerTo(nameOf(request));
  if (!handler) throw new Error('Nothing carries out this request.');
  return dispatch(handler(request.proxiedAction?.action ?? request));
}

const nameOf = ({ type, proxiedAction }: BackgroundRequest): string => proxiedAction?.type ?? type;
