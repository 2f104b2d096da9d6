import { createContext, useContext, useMemo, useSyncExternalStore } from 'react';
import type {
  ApiFlowInstance,
  ApiTestFormValues,
  PostmanItem,
} from '../../../../api-tests/document/types.ts';
import type { DocumentStore, Path } from './document-store.ts';

export type EditorDocument = DocumentStore<ApiTestFormValues>;

export const DocumentContext = createContext<EditorDocument>(undefined as never);
DocumentContext.displayName = 'DocumentContext';

/** The test that the window edits: `document` is how it stands, without hearing of changes. */
export const useEditorDocument = (): EditorDocument => useContext(DocumentContext);

/** The value at a path of a store; the component is drawn anew when it changes. */
export function useValueOf<Value>(store: Pick<EditorDocument, 'listen' | 'read'>, path: Path): Value {
  const name = JSON.stringify(path);
  const { listen, read } = useMemo(() => {
    const fixed: Path = JSON.parse(name);
    return {
      listen: (listener: () => void) => store.listen(fixed, listener),
      read: () => store.read(fixed) as Value,
    };
  }, [store, name]);
  return useSyncExternalStore(listen, read);
}

/**
 * What a function makes of the value at a path, as text or number: the component is drawn anew only when that is
 * another one.
 */
export function useDerivedValue<Value, Result extends string | number | boolean | undefined>(
  path: Path,
  derive: (value: Value) => Result,
): Result {
  const store = useEditorDocument();
  const name = JSON.stringify(path);
  const listen = useMemo(
    () => (listener: () => void) => store.listen(JSON.parse(name), listener),
    [store, name],
  );
  return useSyncExternalStore(listen, () => derive(store.read(path) as Value));
}

export const useDocumentValue = <Value>(path: Path): Value => useValueOf<Value>(useEditorDocument(), path);

/** A field of the document: its value, and what writes it. */
export function useDocumentField<Value>(path: Path): [Value | undefined, (value: Value | undefined) => void] {
  const store = useEditorDocument();
  return [useDocumentValue<Value | undefined>(path), value => store.write(path, value)];
}

export const flowPath = (flowId: string, ...rest: Path): Path => ['flows', flowId, ...rest];

export const itemPath = (flowId: string, stepIndex: number, ...rest: Path): Path =>
  flowPath(flowId, 'api_steps', 'item', stepIndex, ...rest);

/**
 * Names the request at a position for as long as it is there. Fields that hold something of their own are keyed by
 * it: a save gives the flow another key, and nobody's cursor may jump for that.
 */
export function useStepKey(flowIndex: number, stepIndex: number): string {
  const { id, flowReferenceId = '' } =
    useDocumentValue<ApiFlowInstance | undefined>(['flowInstances', flowIndex]) ?? {};
  const stepId = useDocumentValue<string | undefined>(itemPath(flowReferenceId, stepIndex, 'id'));
  return `${id} ${stepId}`;
}

export const useItem = (flowId: string, stepIndex: number): PostmanItem | undefined =>
  useDocumentValue(itemPath(flowId, stepIndex));
