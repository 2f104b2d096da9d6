import { useCallback, useEffect, useRef, useState } from 'react';

type Settled<Answer> =
  | { status: 'idle' }
  | { status: 'loading' }
  | { status: 'success'; data: Answer }
  | { status: 'error'; error: unknown };

/** Something that the user asks for, and how far it is. */
export type RequestState<Argument, Answer> = Settled<Answer> & {
  /** What was asked before no longer counts. */
  start: (argument: Argument) => void;
  reset: () => void;
};

export function useRequest<Argument, Answer>(
  ask: (argument: Argument) => Promise<Answer>,
): RequestState<Argument, Answer> {
  const [state, setState] = useState<Settled<Answer>>({ status: 'idle' });
  const round = useRef(0);
  const latest = useRef(ask);
  latest.current = ask;
  useEffect(
    () => () => {
      round.current++;
    },
    [],
  );
  const start = useCallback((argument: Argument) => {
    const own = ++round.current;
    const settle = (next: Settled<Answer>) => {
      if (round.current === own) setState(next);
    };
    setState({ status: 'loading' });
    latest.current(argument).then(
      data => settle({ status: 'success', data }),
      error => settle({ status: 'error', error }),
    );
  }, []);
  const reset = useCallback(() => {
    round.current++;
    setState({ status: 'idle' });
  }, []);
  return { ...state, start, reset };
}
