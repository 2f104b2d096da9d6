/*
 * Reads from the store which variables the step at the form's flow index can use. Fields call the
 * hook for whole records, while the provider hands the plain names down through a context.
 */
import { type ReactNode, useMemo } from 'react';
import { getVariableCollections } from '../../../trainer/store/selectors.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { VariableContext } from '../../variables/variable-autocomplete.tsx';
import { useFlowStepIndex } from './use-flow-step-index.ts';

/** The variables that the step of the form can use. */
export function useVariablesOfStep() {
  const flowStepIndex = useFlowStepIndex();
  return useAppSelector(state => getVariableCollections(state, { flowStepIndex }));
}

/** Has the texts inside offer them. */
export function VariablesOfStep({ children }: { children: ReactNode }) {
  const { usableVariablesAsList } = useVariablesOfStep();
  // Kept between renders, so that readers of the context only see a new list when the store's list
  // changes.
  const names = useMemo(
    () => usableVariablesAsList.map(({ humanizedName, name }) => humanizedName ?? name),
    [usableVariablesAsList],
  );
  return <VariableContext value={names}>{children}</VariableContext>;
}
