import { type BackgroundRequest, backgroundAction, type Thunk } from './action.ts';

/**
 * What a window may ask of the main store: called, it gives the request to dispatch. Both sides use the one
 * declaration, so a field that only one of them knows does not compile.
 */
export interface Request<Args extends unknown[], Fields extends object> {
  (...args: Args): BackgroundRequest & Fields;
  readonly type: string;
}

const declared = new Set<string>();
const handlers = new Map<string, (fields: any) => Thunk<unknown>>();

/** `pack` says how the arguments travel. A type that does not begin with "B_" travels wrapped. */
export function request<Args extends unknown[] = [], Fields extends object = object>(
  type: string,
  pack?: (...args: Args) => Fields,
): Request<Args, Fields> {
  declared.add(type);
  const create = (...args: Args) => {
    const fields = pack?.(...args);
    return (
      type.startsWith('B_') ? { ...fields, type } : backgroundAction(type, fields)
    ) as BackgroundRequest & Fields;
  };
  return Object.assign(create, { type });
}

/** In the main process: the deferred action that runs in place of every such request. */
export function answer<Fields extends object>(
  { type }: Request<any, Fields>,
  carryOut: (asked: Fields) => Thunk<unknown>,
): void {
  handlers.set(type, carryOut);
}

export const answerTo = (type: string): ((fields: unknown) => Thunk<unknown>) | undefined =>
  handlers.get(type);

/** For the test that each of them is answered. */
export const declaredRequests = (): string[] => [...declared];
