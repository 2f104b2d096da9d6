import { useCallback, useRef } from 'react';
import type { ApiTestFormValues, SelectedStep } from '../../../../api-tests/document/types.ts';
import { relocateSelectedStep } from '../../../../api-tests/flow-operations/flow-operations.ts';
import { useSelectedStep } from './contexts.ts';
import { useEditorDocument } from './use-document.ts';

type Change = (values: ApiTestFormValues, selected: SelectedStep) => ApiTestFormValues;

/** For operations that give the whole document anew: the selected step stays the same request. */
export function useChangeDocument(): (change: Change) => void {
  const store = useEditorDocument();
  const selection = useRef(useSelectedStep());
  selection.current = useSelectedStep();
  return useCallback(
    change => {
      const [selected, select] = selection.current;
      const before = store.document;
      const after = change(before, selected);
      if (after === before) return;
      store.replace(after);
      select(relocateSelectedStep(before, after, selected));
    },
    [store],
  );
}
