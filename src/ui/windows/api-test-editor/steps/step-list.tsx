import { type HTMLAttributes, type Ref, useEffect, useRef, useState } from 'react';
import { type ItemProps, type ListProps, Virtuoso, type VirtuosoHandle } from 'react-virtuoso';
import { TextButton } from '../../../kit/buttons.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { useApiTestEditor, useSelectedStep } from '../document/contexts.ts';
import { ExistingFlowDialog } from '../flows/existing-flow-dialog.tsx';
import { ApiStepListItem } from './api-step-list-item.tsx';
import { BulkActions } from './bulk-actions.tsx';
import { FlowEndControl } from './flow-end-control.tsx';
import { FlowStartControl } from './flow-start-control.tsx';
import type { ListRow } from './outline.ts';
import { DragTypeContext, useDragEnd } from './step-drag.ts';
import styles from './step-list.module.css';
import { type InsertAt, useListActions } from './use-list-actions.ts';
import { useListRows } from './use-list-rows.ts';

const rowHeight = 45;

/** The test's requests, flow by flow. */
export function StepList() {
  const text = useText('apiTestEditor');
  const { multiselectedSteps } = useApiTestEditor();
  const [closed, setClosed] = useState<ReadonlySet<string>>(new Set());
  const [insertAt, setInsertAt] = useState<InsertAt>();
  const rows = useListRows(closed);
  const list = useRef<VirtuosoHandle>(null);
  const element = useRef<HTMLElement>(null);

  const [selectedStep] = useSelectedStep();
  const selected = rows.findIndex(
    row =>
      row.kind === 'step' &&
      selectedStep.stepSelected &&
      row.flowIndex === selectedStep.flowIndex &&
      row.stepId === selectedStep.stepId,
  );
  // A step that was just added is often far below.
  useEffect(() => {
    if (selected >= 0) list.current?.scrollIntoView({ index: selected });
  }, [selected]);

  const focusNeighbour = (row: ListRow, by: number) => {
    let index = rows.findIndex(({ key }) => key === row.key) + by;
    if (rows[index]?.kind === 'end') index += by;
    const next = rows[index];
    if (!next) return;
    list.current?.scrollIntoView({
      index,
      done: () =>
        element.current?.querySelector<HTMLElement>(`[data-row="${CSS.escape(next.key)}"]`)?.focus(),
    });
  };
  const actions = useListActions({ addExistingFlow: setInsertAt, focusNeighbour });
  const dragType = useDragEnd(actions.handleStepDragEnd);
  const toggle = useRef((flowInstanceId: string) =>
    setClosed(before => {
      const next = new Set(before);
      if (!next.delete(flowInstanceId)) next.add(flowInstanceId);
      return next;
    }),
  ).current;
  const end = { flowIndex: (rows.at(-1)?.flowIndex ?? -1) + 1 };

  if (rows.length === 0) return null;
  return (
    <nav ref={element} className={styles.list} aria-label={text('steps.title')}>
      <DragTypeContext value={dragType}>
        <Virtuoso
          ref={list}
          className={styles.steps ?? ''}
          data={rows}
          components={components}
          defaultItemHeight={rowHeight}
          increaseViewportBy={rowHeight * 6}
          computeItemKey={(_, row) => row.key}
          itemContent={(at, row) => {
            const isLast = at === rows.length - 1;
            if (row.kind === 'step') return <ApiStepListItem {...{ row, actions, isLast }} />;
            const Control = row.kind === 'start' ? FlowStartControl : FlowEndControl;
            return <Control {...{ actions, isLast }} row={row as never} onToggleCollapse={toggle} />;
          }}
        />
      </DragTypeContext>
      <footer className={styles.foot}>
        {multiselectedSteps.selectedSteps.length ? (
          <BulkActions />
        ) : (
          <TextButton
            color="neutral"
            startIcon="add"
            label={text('api.test.editor.step.add')}
            onClick={() => actions.addStep(end)}
          />
        )}
      </footer>
      {insertAt && (
        <ExistingFlowDialog
          onClose={() => setInsertAt(undefined)}
          onChosen={flow => actions.insertFlow(insertAt, flow)}
        />
      )}
    </nav>
  );
}

const components = {
  List: ({ ref, ...list }: ListProps & { ref?: Ref<HTMLDivElement> }) => (
    <ol {...list} ref={ref as never} className={styles.rows} />
  ),
  Item: ({ item: _, ...item }: ItemProps<ListRow>) => <li {...(item as HTMLAttributes<HTMLLIElement>)} />,
};
