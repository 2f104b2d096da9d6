/*
 * Offers moving all selected steps into a new flow, deleting them, or dropping the selection. The
 * selection lives in the editor context, and the flow operations compute new document values from
 * it, which are then put into the store. Deleting asks first, while moving acts at once and then
 * opens a dialog to name the flow it made.
 */
import { useState } from 'react';
import type { ApiTestFormValues } from '../../../../api-tests/document/types.ts';
import {
  canMoveToNewFlow,
  deleteSelectedSteps,
  moveSelectedStepsToNewFlow,
} from '../../../../api-tests/flow-operations/flow-operations.ts';
import { IconButton, TextButton } from '../../../kit/buttons.tsx';
import { ConfirmDeleteDialog } from '../../../kit/confirm-delete-dialog.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { API_TEST_FLOWS, useAccountFeature } from '../../frame/account-features.tsx';
import { useApiTestEditor, useSelectedStep } from '../document/contexts.ts';
import { useChangeDocument } from '../document/use-change-document.ts';
import { useDerivedValue, useEditorDocument } from '../document/use-document.ts';
import { FlowNameDialog } from '../flows/flow-name-dialog.tsx';
import styles from './step-list.module.css';

/** What can be done with all selected steps at once. */
export function BulkActions() {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const change = useChangeDocument();
  const [selected, select] = useSelectedStep();
  const { multiselectedSteps, setMultiselectedSteps } = useApiTestEditor();
  const [isAsked, setAsked] = useState(false);
  const [named, setNamed] = useState<string>();
  const steps = multiselectedSteps.selectedSteps;
  // Leaves out lastSelectedStep as well, so the next click with the shift key has no starting
  // point and selects just the one step.
  const clear = () => setMultiselectedSteps({ selectedSteps: [] });
  // The empty path hands over the whole document, since whether the steps can move depends on
  // where they stand in the test.
  const isOneRow = useDerivedValue([], (test: ApiTestFormValues) => canMoveToNewFlow(steps, test));
  // The feature hook stands on the left of the && so that it runs on each render; on the right it
  // would be skipped whenever isOneRow is false.
  const canMove = useAccountFeature(API_TEST_FLOWS) && isOneRow;

  const move = () => {
    const { createdFlowInstance, updatedFormValues } = moveSelectedStepsToNewFlow({
      steps,
      values: store.document,
      selectedStep: selected,
      setSelectedStep: select,
      clearDefaultName: true,
    });
    // The document gets the new flow before its id is set, so the dialog opens on a flow that
    // exists. The selection is not cleared here but when the dialog closes.
    store.replace(updatedFormValues);
    setNamed(createdFlowInstance.flowReferenceId);
  };
  return (
    <div className={styles.bulk}>
      <span role="status">{text('bulk.selected', { count: steps.length })}</span>
      <TextButton
        size="small"
        label={text('bulk.move')}
        disabled={!canMove}
        tooltip={canMove ? undefined : text('bulk.move.refused')}
        onClick={move}
      />
      <IconButton
        size="sm"
        iconName="delete"
        ariaLabel={text('bulk.delete')}
        tooltip={text('bulk.delete')}
        onClick={() => setAsked(true)}
      />
      <IconButton size="sm" iconName="close" ariaLabel={text('bulk.clear')} onClick={clear} />
      {isAsked && (
        <ConfirmDeleteDialog
          entityName={text('common:entity.step')}
          entityCount={steps.length}
          openDeleteModal
          setOpenDeleteModal={setAsked}
          onConfirm={() => {
            // Takes the steps as they were at this render, so emptying the selection afterwards
            // does not affect what is deleted.
            change(values => deleteSelectedSteps(steps, values));
            clear();
          }}
        />
      )}
      {named !== undefined && <FlowNameDialog flowId={named} generateOnMount onClose={clear} />}
    </div>
  );
}
