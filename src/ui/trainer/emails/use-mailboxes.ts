import { useEffect } from 'react';
import { VariableType } from '../../../model/page/index.ts';
import { backgroundRequestPermanentMailboxes } from '../../../trainer/store/slices/emails.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useVariablesOfStep } from '../forms/variables-of-step.tsx';

/** The mailboxes of the workspace, as they are now, and those that the test makes. */
export function useMailboxes() {
  const dispatch = useAppDispatch();
  const { entity, fetching, hasFailed } = useAppSelector(state => state.emails.permanentMailboxes);
  const { usableVariablesAsList } = useVariablesOfStep();
  useEffect(() => {
    void dispatch(backgroundRequestPermanentMailboxes());
  }, [dispatch]);
  const permanentMailboxes = Object.values(entity);
  return {
    isFetching: fetching,
    permanentMailboxes: hasFailed && !permanentMailboxes.length ? undefined : permanentMailboxes,
    variableMailboxes: usableVariablesAsList.filter(
      ({ variableType }) => variableType === VariableType.VORN_MAILBOX,
    ),
  };
}
