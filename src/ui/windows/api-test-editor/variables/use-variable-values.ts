import { variableValuesAt } from '../../../../api-tests/document/form-values.ts';
import type { ApiFlowInstance, ApiTest } from '../../../../api-tests/document/types.ts';
import { useApiTestVariables } from '../document/contexts.ts';
import { useDocumentValue, useEditorDocument } from '../document/use-document.ts';

/** What a request at a position of the test sees, by name. */
export function useFlowInstanceVariableValues(): (flowIndex?: number) => Record<string, string> {
  const store = useEditorDocument();
  const { variableCurrentValues } = useApiTestVariables();
  // The steps have no part in it, so that typing in them draws nothing here.
  const variables = useDocumentValue<ApiTest['variables']>(['test', 'variables']);
  const flowInstances = useDocumentValue<ApiFlowInstance[]>(['flowInstances']);
  const { test, flows } = store.document;
  return flowIndex =>
    variableValuesAt(
      { test: { ...test, variables }, flows, flowInstances },
      variableCurrentValues,
      flowIndex,
    );
}
