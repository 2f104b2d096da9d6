/*
 * Sends a background request about one subject and gives back its answer. The answer is stored
 * with its subject, so after a change the old one is no longer returned.
 */
import { useEffect, useState } from 'react';
import type { BackgroundRequest } from '../../../trainer/store/action.ts';
import type { Answered } from '../../../trainer/store/requests/session-configuration.ts';
import { useAppDispatch } from '../../shell/store-hooks.ts';

/** What the main process finds out about this; nothing until it has answered. */
export function useAnswer<Value>(
  ask: (about: string) => BackgroundRequest<Answered<Value>>,
  about: string,
): Answered<Value> | undefined {
  const dispatch = useAppDispatch();
  const [answered, setAnswered] = useState<{ about: string; answer: Answered<Value> }>();
  // A function created anew on each render would ask again each time, so callers need a stable
  // one.
  useEffect(() => {
    let isWanted = true;
    void dispatch(ask(about)).then(answer => isWanted && setAnswered({ about, answer }));
    return () => {
      // A late answer to an earlier question is dropped here and cannot replace a newer one.
      isWanted = false;
    };
  }, [dispatch, ask, about]);
  return answered?.about === about ? answered.answer : undefined;
}
