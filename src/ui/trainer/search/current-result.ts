import { createContext, useContext } from 'react';
import { indexEqual, type StepIndex } from '../../../model/steps/index.ts';

/** Of the steps that the search has found, the one that it shows now. */
export const CurrentResult = createContext<StepIndex | undefined>(undefined);

export function useIsCurrentResult(stepIndex: StepIndex): boolean {
  const current = useContext(CurrentResult);
  return current !== undefined && indexEqual(current, stepIndex);
}
