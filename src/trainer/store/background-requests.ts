import type { Thunk } from './action.ts';

/** Takes the request's record; a wrapped request hands over its proxied `action`. */
export type BackgroundRequestHandler = (request: any) => Thunk<unknown>;

const handlers = new Map<string, BackgroundRequestHandler>();

/** The main store runs the handler's deferred action in place of every request of the type. */
export function registerBackgroundRequest(type: string, handler: BackgroundRequestHandler): void {
  handlers.set(type, handler);
}

export const backgroundRequestHandler = (type: string): BackgroundRequestHandler | undefined =>
  handlers.get(type);
