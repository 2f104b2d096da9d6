import { useMemo } from 'react';
import { variablesOfRequests, variableValuesAt } from '../../../../api-tests/document/form-values.ts';
import type { ApiFlow, ApiFlowInstance, ApiTest } from '../../../../api-tests/document/types.ts';
import { useApiTestVariables } from '../document/contexts.ts';
import { useDerivedValue, useDocumentValue, useEditorDocument } from '../document/use-document.ts';

/** What a request at a position of the test sees, by name. */
export function useFlowInstanceVariableValues(): (flowIndex?: number) => Record<string, string> {
  const store = useEditorDocument();
  const { variableCurrentValues } = useApiTestVariables();
  // The steps have no part in it, so that typing in them draws nothing here.
  const variables = useDocumentValue<ApiTest['variables']>(['test', 'variables']);
  const flowInstances = useDocumentValue<ApiFlowInstance[]>(['flowInstances']);
  useDerivedValue(['flows'], parametersOf);
  const { test, flows } = store.document;
  return flowIndex =>
    variableValuesAt(
      { test: { ...test, variables }, flows, flowInstances },
      variableCurrentValues,
      flowIndex,
    );
}

const parametersOf = (flows: Record<string, ApiFlow>) =>
  JSON.stringify(Object.values(flows).map(({ parameters, api_steps }) => [parameters, api_steps?.variable]));

/** What a text at a position of the test may refer to: also what gets its value only from a request. */
export function useVariableNames(flowIndex?: number): string[] {
  const given = useDerivedValue(['flows'], namesAsText);
  const values = useFlowInstanceVariableValues()(flowIndex);
  return useMemo(() => [...new Set([...Object.keys(values), ...JSON.parse(given)])], [values, given]);
}

const namesAsText = (flows: Record<string, ApiFlow>) => JSON.stringify(variablesOfRequests(flows));
