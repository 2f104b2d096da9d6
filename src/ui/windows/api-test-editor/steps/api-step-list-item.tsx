/*
 * Draws one request as a row that can be selected, dragged, duplicated, deleted after a question,
 * and used as a place to insert next to. The row object holds positions and ids but no name or
 * result: name and checks are derived from the document by path, and the run state is looked up by
 * flow instance and step id. Changes to the steps go through the document store, the editor
 * context or the shared list actions. Because of memo, a new render of the list redraws this row
 * only if one of its props is a different value.
 */
import { memo, useRef, useState } from 'react';
import { checksAsText, duplicateItem, stepDisplayName } from '../../../../api-tests/document/items.ts';
import type { PostmanItem } from '../../../../api-tests/document/types.ts';
import { classNames } from '../../../kit/attributes.ts';
import { ConfirmDeleteDialog } from '../../../kit/confirm-delete-dialog.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { useApiTestEditor, useSelectedStep } from '../document/contexts.ts';
import { flowPath, itemPath, useDerivedValue, useEditorDocument } from '../document/use-document.ts';
import { useStepExecution, useStepTurn } from '../running/run-state.ts';
import { ApiStepTitle } from './api-step-title.tsx';
import type { ListRow } from './outline.ts';
import { useDraggable } from './step-drag.ts';
import { InsertPlace } from './step-insert-divider.tsx';
import styles from './step-list.module.css';
import type { ListActions } from './use-list-actions.ts';

export type StepRow = Extract<ListRow, { kind: 'step' }>;

/**
 * Gives an empty name when there is no item at the path, and ApiStepTitle then shows its text for
 * unnamed steps.
 */
const nameOf = (item: PostmanItem | undefined) => (item ? stepDisplayName(item) : '');

interface ApiStepListItemProps {
  row: StepRow;
  actions: ListActions;
  /** Nothing follows it that has a place to insert above. */
  isLast: boolean;
}

/** One request of the list. */
export const ApiStepListItem = memo(function ApiStepListItem({ row, actions, isLast }: ApiStepListItemProps) {
  const { flowId, flowIndex, flowInstanceId, stepId, stepIndex, number, isReusable } = row;
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const name = useDerivedValue(itemPath(flowId, stepIndex), nameOf);
  const execution = useStepExecution(flowInstanceId, stepId);
  const checks = useDerivedValue(itemPath(flowId, stepIndex), checksAsText);
  const turn = useStepTurn(flowInstanceId, stepId);
  const [selectedStep, setSelectedStep] = useSelectedStep();
  const { deleteStep } = useApiTestEditor();
  const [isAsked, setAsked] = useState(false);
  const element = useRef<HTMLDivElement>(null);
  const location = { flowId, flowIndex, stepId, stepIndex };
  useDraggable(element, { type: 'step', ...location });
  // The step id alone is not enough: a flow used at two positions shows the same step ids twice,
  // and the flow index tells the two rows apart.
  const isSelected =
    selectedStep.stepSelected && selectedStep.stepId === stepId && selectedStep.flowIndex === flowIndex;
  // Needs a step at stepIndex in the document. The list is read at the time of the click, and
  // toSpliced builds a new array, so the one held by the store is not altered in place. A copy of
  // step 2 lands at index 3, and what stood there moves to 4.
  const duplicate = () => {
    const path = flowPath(flowId, 'api_steps', 'item');
    const items = store.read(path) as PostmanItem[];
    const copy = duplicateItem(items[stepIndex]!, `${name} ${text('apiTestStepItem.copy')}`);
    store.write(path, items.toSpliced(stepIndex + 1, 0, copy));
    // Selected after the write, so that the location points at a step the document already has.
    setSelectedStep({
      stepSelected: true,
      flowId,
      flowIndex,
      stepId: copy.id ?? '',
      stepIndex: stepIndex + 1,
    });
  };
  // The index is the one a new step would take: stepIndex for the upper edge of the row, stepIndex
  // + 1 for the lower edge of the last one.
  const place = (at: number) => ({
    target: { flowInstanceId, stepIndex: at },
    inReusableFlow: isReusable,
    addStep: () => actions.addStep({ flowIndex, stepIndex: at }),
    addNewFlow: () => actions.addNewFlow({ flowIndex, stepIndex: at }),
    addExistingFlow: () => actions.addExistingFlow({ flowIndex, stepIndex: at }),
  });
  return (
    <div
      ref={element}
      className={classNames(styles.row, row.isGroup && styles.inFlow, isSelected && styles.chosen)}
    >
      <InsertPlace {...place(stepIndex)} />
      <ApiStepTitle
        {...{ execution, checks, turn, name, isSelected }}
        stepLocation={location}
        stepNumber={number}
        rowKey={row.key}
        handleClick={() => setSelectedStep({ stepSelected: true, ...location })}
        handleDelete={() => setAsked(true)}
        handleDuplicate={duplicate}
        onKeyDown={event => {
          // Delete only opens the question, as the delete button does; other keys go to the list's
          // own key handling.
          if (event.key === 'Delete') setAsked(true);
          else actions.moveByKey(event, row);
        }}
      />
      {isLast && <InsertPlace isBelow {...place(stepIndex + 1)} />}
      {isAsked && (
        <ConfirmDeleteDialog
          entityName={text('common:entity.step')}
          openDeleteModal
          setOpenDeleteModal={setAsked}
          onConfirm={() => deleteStep(flowIndex, stepIndex)}
        />
      )}
    </div>
  );
});
