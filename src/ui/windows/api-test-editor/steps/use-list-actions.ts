import { type KeyboardEvent, useMemo, useRef } from 'react';
import { createEmptyRequest } from '../../../../api-tests/document/items.ts';
import { createNewApiFlow } from '../../../../api-tests/document/new-flows.ts';
import type { ApiFlow, ApiFlowInstance, PostmanItem } from '../../../../api-tests/document/types.ts';
import { insertFlowAtStep, insertNewFlow } from '../../../../api-tests/flow-operations/flow-operations.ts';
import { type DropTarget, moveFlow, moveStep } from '../../../../api-tests/flow-operations/moving-steps.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { useApiTestEditor, useSelectedStep } from '../document/contexts.ts';
import { flowPath, useEditorDocument } from '../document/use-document.ts';
import type { ListRow } from './outline.ts';
import type { DragItem } from './step-drag.ts';
import { isNumberedAsGroup } from './step-numbers.ts';

/** Before a step of a flow, or before the whole flow; one more than there are means the end. */
export interface InsertAt {
  flowIndex: number;
  stepIndex?: number | undefined;
}

export interface ListActions {
  addStep: (at: InsertAt) => void;
  addNewFlow: (at: InsertAt) => void;
  /** Lets the user choose one. */
  addExistingFlow: (at: InsertAt) => void;
  insertFlow: (at: InsertAt, flow: ApiFlow) => void;
  handleStepDragEnd: (drag: { active: DragItem; target?: DropTarget }) => void;
  /** Arrow keys go through the list; with Alt they take the step along. */
  moveByKey: (event: KeyboardEvent, row: ListRow) => void;
}

interface Asks {
  addExistingFlow: (at: InsertAt) => void;
  focusNeighbour: (row: ListRow, by: number) => void;
}

/** What changes the list of steps: the same functions for as long as the list is there. */
export function useListActions(asks: Asks): ListActions {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const [selected, select] = useSelectedStep();
  const { setMultiselectedSteps } = useApiTestEditor();
  const now = { ...asks, text, selected, select, setMultiselectedSteps };
  const latest = useRef(now);
  latest.current = now;

  return useMemo((): ListActions => {
    const newFlow = () => {
      const { workspace_id, organization_id } = store.document.test;
      return createNewApiFlow(workspace_id ?? organization_id ?? undefined);
    };
    const flowAt = (flowIndex: number) =>
      store.document.flows[store.document.flowInstances[flowIndex]?.flowReferenceId ?? ''];

    const insertFlow = ({ flowIndex, stepIndex }: InsertAt, flow: ApiFlow) => {
      const { test, flows, flowInstances } = store.document;
      const insertion = {
        flow,
        flowKeys: test.flows ?? [],
        flowIndex,
        flowInstances,
        workspaceId: test.workspace_id ?? test.organization_id ?? undefined,
        setFlow: (key: string, value: ApiFlow) => store.write(flowPath(key), value),
        setFlowKeys: (keys: string[]) => store.write(['test', 'flows'], keys),
        setFlowInstances: (instances: ApiFlowInstance[]) => store.write(['flowInstances'], instances),
        setSelectedStep: latest.current.select,
      };
      if (stepIndex === undefined) insertNewFlow({ ...insertion, offset: false });
      else insertFlowAtStep({ ...insertion, flows, stepIndex });
      latest.current.setMultiselectedSteps({ selectedSteps: [] });
    };

    const addStepTo = (flowIndex: number, stepIndex: number) => {
      const flowId = store.document.flowInstances[flowIndex]!.flowReferenceId;
      const path = flowPath(flowId, 'api_steps', 'item');
      const step = createEmptyRequest();
      const items = (store.read(path) as PostmanItem[] | undefined) ?? [];
      store.write(path, items.toSpliced(stepIndex, 0, step));
      latest.current.select({ stepSelected: true, flowId, flowIndex, stepId: step.id ?? '', stepIndex });
    };

    const finish = (change: ReturnType<typeof moveStep>) => {
      if (change.values === store.document) return;
      latest.current.setMultiselectedSteps({ selectedSteps: [] });
      store.replace(change.values);
      latest.current.select(change.selected);
    };

    return {
      addStep: ({ flowIndex, stepIndex }) => {
        if (stepIndex !== undefined) return addStepTo(flowIndex, stepIndex);
        // Steps that belong to no named flow go on before it.
        const previous = flowAt(flowIndex - 1);
        if (previous && !isNumberedAsGroup(previous, store.document.test.name)) {
          return addStepTo(flowIndex - 1, previous.api_steps?.item?.length ?? 0);
        }
        insertFlow({ flowIndex }, { ...newFlow(), description: '' });
      },
      addNewFlow: at => insertFlow(at, { ...newFlow(), description: latest.current.text('flow.new.name') }),
      addExistingFlow: at => latest.current.addExistingFlow(at),
      insertFlow,
      handleStepDragEnd: ({ active, target }) => {
        if (!target) return;
        const { document } = store;
        const { selected } = latest.current;
        finish(
          active.type === 'step'
            ? moveStep(active, target, document, selected)
            : moveFlow(active.flowIndex, flowIndexOf(target, document.flowInstances), document, selected),
        );
      },
      moveByKey: (event, row) => {
        const by = { ArrowUp: -1, ArrowDown: 1 }[event.key];
        if (!by || event.shiftKey || event.ctrlKey || event.metaKey) return;
        event.preventDefault();
        if (!event.altKey) return latest.current.focusNeighbour(row, by);
        if (row.kind !== 'step') return;
        const stepIndex = by < 0 ? row.stepIndex - 1 : row.stepIndex + 2;
        if (stepIndex < 0 || stepIndex > (flowAt(row.flowIndex)?.api_steps?.item?.length ?? 0)) return;
        const target = { flowInstanceId: row.flowInstanceId, stepIndex };
        finish(moveStep(row, target, store.document, latest.current.selected));
      },
    };
  }, [store]);
}

/** A flow lands before the one on whose first step it is dropped, and otherwise after it. */
function flowIndexOf(target: DropTarget, instances: readonly ApiFlowInstance[]): number {
  if ('testStart' in target && target.testStart) return 0;
  const place = target as Exclude<DropTarget, { testStart: true }>;
  const at = instances.findIndex(({ id }) => id === place.flowInstanceId);
  return !place.afterFlow && place.stepIndex === 0 ? at : at + 1;
}
