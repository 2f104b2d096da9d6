/*
 * Shows in the trainer's header which branch is current, and lets the user switch to another one
 * or start a new one. Everything shown comes from the store; the component keeps no state of its
 * own. A click on a branch reads the state afresh and dispatches either the switch itself or a
 * warning before it. The dropdown is disabled while a replay is active or a step is being edited.
 */
import type { BackgroundRequest, StoreAction } from '../../../trainer/store/action.ts';
import { openNewBranchForm } from '../../../trainer/store/actions/step-list.ts';
import { entityExistsOnBranch, getCurrentBranch } from '../../../trainer/store/entity-versions.ts';
import { getNewBranchPath } from '../../../trainer/store/navigation.ts';
import { switchBranch } from '../../../trainer/store/requests/saving.ts';
import {
  getTrainingSessionState,
  hasUnsavedChanges,
  isEditingStep,
  isReplayActive,
} from '../../../trainer/store/selectors.ts';
import {
  type Branch,
  MASTER_BRANCH,
  switchBranchWithWarning,
} from '../../../trainer/store/slices/branches.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import { classNames } from '../../kit/attributes.ts';
import { BaseButton } from '../../kit/buttons.tsx';
import { DropupAwareDropdown } from '../../kit/dropdown.tsx';
import type { DropdownItem } from '../../kit/types.ts';
import { hasTrainerScreen } from '../../shell/screens.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useMissingList } from '../forms/use-missing-list.ts';
import styles from './trainer-header.module.css';

export const useCurrentBranch = (): Branch => useAppSelector(getCurrentBranch);

/** Where changes would be lost, or the test does not exist, the user decides first. */
const chooseBranch = (state: RootState, branch: Branch): StoreAction | BackgroundRequest =>
  hasUnsavedChanges(state) || !entityExistsOnBranch(getTrainingSessionState(state).journey, branch)
    ? switchBranchWithWarning(branch)
    : switchBranch(branch);

/** The branch on which the test is edited and saved. */
export function BranchDropdown() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const { branches } = useAppSelector(state => state.branches);
  const trainerHeight = useAppSelector(state => state.mainUI.trainerHeight);
  const isRunning = useAppSelector(isReplayActive);
  // The form is about a step of this branch.
  const isEditing = useAppSelector(isEditingStep);
  // Falls back to master where there is no current branch or its name is empty, so that the label
  // and the comparisons below have a name to work with.
  const current = useCurrentBranch()?.name || MASTER_BRANCH.name;
  const isMaster = current === MASTER_BRANCH.name;

  // Builds the menu entry of one branch. The name is its key and also decides whether it is the
  // current one, so names must be unique within the menu. With "login" as the current branch, the
  // entry "login" is disabled; master can be chosen even while it is current.
  const entry = (branch: Branch): DropdownItem => {
    const isCurrent = branch.name === current;
    return {
      key: branch.name,
      label: (
        <span
          id={`branchOption-${branch.name}`}
          className={isCurrent ? (isMaster ? styles.currentMaster : styles.currentBranch) : undefined}
          {...(isCurrent && { 'data-testid': 'selected-branch' })}
        >
          {isCurrent && <b>*</b>} {branch.name}
        </span>
      ),
      disabled: isCurrent && !isMaster,
      // The outer dispatch runs a function, so unsaved changes are judged as they are at the click
      // and not as they were at the last render. chooseBranch only picks an action; the inner
      // dispatch carries it out.
      onClick: () => dispatch((_, getState) => dispatch(chooseBranch(getState(), branch) as StoreAction)),
    };
  };
  const missing = useMissingList('branches');
  // Master has an entry of its own above these, and would otherwise be listed twice under the same
  // key. Where master is the only branch, this is empty and the divider before it is left out.
  const others = branches.filter(({ name }) => name !== MASTER_BRANCH.name);

  return (
    <span id="branch-dropdown" className={styles.branches}>
      <DropupAwareDropdown
        alignRight
        disabled={isRunning || isEditing}
        trainerHeight={trainerHeight}
        ariaLabel={text('trainer.branches')}
        menuClassName={styles.branchMenu ?? ''}
        toggle={
          <BaseButton
            variant="text"
            color="neutral"
            id="branch-dropdown-toggle"
            startIcon="code-branch"
            label={current}
            ariaLabel={text('trainer.branch', { branch: current })}
            tooltip={current}
            tooltipPlacement="left"
            className={classNames(
              'branch-dropdown',
              isMaster ? 'branch-dropdown-master' : 'branch-dropdown-branched',
              styles.branch,
              !isMaster && styles.own,
            )}
          />
        }
        items={[
          ...(hasTrainerScreen(getNewBranchPath())
            ? [
                {
                  key: 'new',
                  icon: 'add',
                  label: text('trainer.branch.new'),
                  // The entry and its divider are only there if a screen exists for the path of a
                  // new branch.
                  onClick: () => dispatch(openNewBranchForm()),
                } as const,
                { key: 'line-new', divider: true } as const,
              ]
            : []),
          entry(MASTER_BRANCH),
          ...(others.length ? [{ key: 'line-others', divider: true } as const] : []),
          ...others.map(entry),
          ...(missing ? [{ key: 'missing', heading: missing }] : []),
        ]}
      />
    </span>
  );
}
