import { getFlattenedSteps, type JourneyFlows } from '../../../model/steps/index.ts';
import { OnFailure } from '../../../model/steps/script/index.ts';
import { type StoreAction, type Thunk, trackSegmentEvent } from '../../../trainer/store/action.ts';
import {
  getFlowSteps,
  getNextStepIndex,
  getPresentRecordingState,
  isReplayActive,
} from '../../../trainer/store/selectors.ts';
import {
  bulkCopyAndPasteSelectedSteps,
  bulkDuplicateSelectedSteps,
  moveFlowItem,
} from '../../../trainer/store/slices/recording-state/actions.ts';
import { getSelectedStepIndices } from '../../../trainer/store/slices/recording-state/selection.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { DropupAwareDropdown } from '../../kit/dropdown.tsx';
import type { DropdownItem, IconProps } from '../../kit/types.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';

interface BulkDropdownProps {
  icon: IconProps['name'];
  tooltip: string;
  disabled?: boolean;
  items: DropdownItem[];
}

function BulkDropdown({ icon, tooltip, disabled = false, items }: BulkDropdownProps) {
  const trainerHeight = useAppSelector(state => state.mainUI.trainerHeight);
  const isRunning = useAppSelector(isReplayActive);
  return (
    <DropupAwareDropdown
      trainerHeight={trainerHeight}
      disabled={disabled || isRunning}
      ariaLabel={tooltip}
      items={items}
      toggle={<IconButton iconName={icon} tooltip={tooltip} tooltipPlacement="top" ariaLabel={tooltip} />}
    />
  );
}

/** Also of the steps inside selected flows. */
const canDuplicateSelection = (flowSteps: JourneyFlows): boolean =>
  getFlattenedSteps(flowSteps, step => Boolean(step.isSelected)).every(
    ({ step }) => step.options?.duplicateStepEnabled !== false,
  );

const moveSelectionToCursor = (): Thunk => (dispatch, getState) => {
  const state = getState();
  const [sourceIndex] = getSelectedStepIndices(getFlowSteps(state));
  const targetIndex = getNextStepIndex(state);
  if (sourceIndex && targetIndex) dispatch(moveFlowItem({ sourceIndex, targetIndex }));
};

export function BulkCopyDropdown() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const isAllowed = useAppSelector(state => canDuplicateSelection(getFlowSteps(state)));
  const numCopiedSteps = useAppSelector(state => getPresentRecordingState(state).bulkEditSteps.selectedCount);

  const entry = (type: string, label: string, action: () => StoreAction | Thunk): DropdownItem => ({
    key: type,
    label: text(label),
    data: { testid: type },
    onClick: () => {
      dispatch(trackSegmentEvent('Trainer Bulk Copy', { type, numCopiedSteps }));
      dispatch(action() as StoreAction);
    },
  });
  return (
    <BulkDropdown
      icon="copy"
      tooltip={text('bulk.copy.steps.tooltip')}
      disabled={!isAllowed}
      items={[
        entry('copy-in-place', 'bulk.copy.steps.in.place', bulkDuplicateSelectedSteps),
        entry('copy-and-paste', 'bulk.copy.steps.copy.to.cursor', bulkCopyAndPasteSelectedSteps),
        entry('cut-and-paste', 'bulk.copy.steps.cut.to.cursor', moveSelectionToCursor),
      ]}
    />
  );
}

const onFailureTexts: readonly [string, string][] = [
  [OnFailure.FailImmediately, 'trainer.assert.fail'],
  [OnFailure.FailTestAtEnd, 'trainer.assert.fail.at.end'],
  [OnFailure.ContinueWithWarning, 'trainer.assert.continue'],
];

export function BulkOnFailureDropdown({
  handleOnFailureSelected,
}: {
  handleOnFailureSelected: (onFailure: string) => void;
}) {
  const text = useText('trainer');
  return (
    <BulkDropdown
      icon="flag"
      tooltip={text('trainer.bulk.assert.change.on.failure')}
      items={onFailureTexts.map(([value, label]) => ({
        key: value,
        label: text(label),
        onClick: () => handleOnFailureSelected(value),
      }))}
    />
  );
}

interface BulkEnableDisableDropdownProps {
  handleDisableSelection: () => void;
  handleEnableSelection: () => void;
}

export function BulkEnableDisableDropdown({
  handleDisableSelection,
  handleEnableSelection,
}: BulkEnableDisableDropdownProps) {
  const text = useText('trainer');
  return (
    <BulkDropdown
      icon="visibility_off"
      tooltip={text('trainer.bulk.toggle.enabled')}
      items={[
        { key: 'disable', label: text('trainer.bulk.toggle.enabled.false'), onClick: handleDisableSelection },
        { key: 'enable', label: text('trainer.bulk.toggle.enabled.true'), onClick: handleEnableSelection },
      ]}
    />
  );
}
