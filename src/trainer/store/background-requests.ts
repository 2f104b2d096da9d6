import { type BackgroundRequest, backgroundAction, type Thunk } from './action.ts';

/**
 * What a window may ask of the main store: called, it gives the request to dispatch. Both sides use the one
 * declaration, so a field that only one of them knows does not compile.
 */
export interface Request<Args extends unknown[], Fields extends object, Result = unknown> {
  (...args: Args): BackgroundRequest<Result> & Fields;
  readonly type: string;
  /** For requests whose windows wait for more than the end. */
  answers<Given>(): Request<Args, Fields, Given>;
}

const declared = new Set<string>();
/** Each names the fields of its own request, which a method's type accepts. */
type Handler = { carryOut(fields: unknown): Thunk<unknown> }['carryOut'];
const handlers = new Map<string, Handler>();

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
  const declaration: Request<Args, Fields> = Object.assign(create, {
    type,
    answers: <Given>() => declaration as Request<Args, Fields, Given>,
  });
  return declaration;
}

/** In the main process: the deferred action that runs in place of every such request. */
export function answer<Args extends unknown[], Fields extends object, Result>(
  { type }: Request<Args, Fields, Result>,
  carryOut: (asked: Fields) => Thunk<Result | Promise<Result>>,
): void {
  handlers.set(type, carryOut);
}

export const answerTo = (type: string): Handler | undefined => handlers.get(type);

/** For the test that each of them is answered. */
export const declaredRequests = (): string[] => [...declared];
