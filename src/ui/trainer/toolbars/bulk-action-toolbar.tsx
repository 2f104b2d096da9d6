import { shallowEqual } from 'react-redux';
import { getLastStepForIndex, isStepWithReusableFlow } from '../../../model/steps/index.ts';
import { getFlowSteps, getPresentRecordingState, isReplayActive } from '../../../trainer/store/selectors.ts';
import {
  bulkChangeAssertOnFailure,
  bulkDeleteSteps,
  bulkDisableSteps,
  bulkEnableSteps,
  clearAllSelectedSteps,
} from '../../../trainer/store/slices/recording-state/actions.ts';
import { getSelectedStepIndices } from '../../../trainer/store/slices/recording-state/selection.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { createFlowToName } from '../steps/new-flow.ts';
import styles from './bulk-action-toolbar.module.css';
import { BulkDeleteDropTarget } from './bulk-delete-drop-target.tsx';
import { BulkCopyDropdown, BulkEnableDisableDropdown, BulkOnFailureDropdown } from './bulk-dropdowns.tsx';

/** What the selected steps allow to be done with them. */
function mapBulkActions(state: RootState) {
  const flowSteps = getFlowSteps(state);
  const indices = getSelectedStepIndices(flowSteps);
  const steps = indices.map(index => getLastStepForIndex(flowSteps, index)!);
  return {
    selectedCount: getPresentRecordingState(state).bulkEditSteps.selectedCount,
    canChangeOnFailure: steps.some(step => 'onFailure' in step),
    // A new flow takes in steps of the test's own list.
    canStartFlow:
      steps.length > 0 &&
      steps.every(step => !isStepWithReusableFlow(step)) &&
      indices.every(({ length }) => length === 1),
  };
}

export function BulkActionToolbarContainer() {
  const dispatch = useAppDispatch();
  return (
    <BulkActionToolbar
      {...useAppSelector(mapBulkActions, shallowEqual)}
      handleAssertOnFailureChange={value => dispatch(bulkChangeAssertOnFailure(value))}
      handleDisableSelection={() => dispatch(bulkDisableSteps())}
      handleEnableSelection={() => dispatch(bulkEnableSteps())}
      onClearSelection={() => dispatch(clearAllSelectedSteps())}
      onCreateFlow={() => dispatch(createFlowToName())}
      onDelete={() => dispatch(bulkDeleteSteps())}
    />
  );
}

interface BulkActionToolbarProps {
  canChangeOnFailure: boolean;
  canStartFlow?: boolean;
  selectedCount: number;
  handleAssertOnFailureChange: (onFailure: string) => void;
  handleDisableSelection: () => void;
  handleEnableSelection: () => void;
  onClearSelection: () => void;
  onCreateFlow: () => void;
  onDelete: () => void;
}

/** Acts on all selected steps at once; while they run, they stay as they are. */
function BulkActionToolbar({
  canChangeOnFailure,
  canStartFlow = false,
  selectedCount,
  handleAssertOnFailureChange,
  handleDisableSelection,
  handleEnableSelection,
  onClearSelection,
  onCreateFlow,
  onDelete,
}: BulkActionToolbarProps) {
  const text = useText('trainer');
  const isRunning = useAppSelector(isReplayActive);
  return (
    <div className={styles.bar} role="toolbar" aria-label={text('trainer.bulk')}>
      <IconButton
        iconName="close"
        tooltip={text('trainer.bulk.clear.selection')}
        tooltipPlacement="top"
        onClick={onClearSelection}
      />
      <span className={styles.count} role="status">
        {selectedCount > 0 && text('trainer.bulk.count', { count: selectedCount })}
      </span>
      <BulkCopyDropdown />
      {canChangeOnFailure && <BulkOnFailureDropdown handleOnFailureSelected={handleAssertOnFailureChange} />}
      <BulkEnableDisableDropdown {...{ handleDisableSelection, handleEnableSelection }} />
      <IconButton
        iconName="flow"
        tooltip={text('trainer.bulk.create.flow')}
        tooltipPlacement="top"
        disabled={!canStartFlow || isRunning}
        onClick={onCreateFlow}
      />
      <BulkDeleteDropTarget
        testId="bulk-delete-button"
        tooltipText={text('trainer.bulk.delete.selection')}
        disabled={isRunning}
        onAction={() => onDelete()}
      />
    </div>
  );
}
