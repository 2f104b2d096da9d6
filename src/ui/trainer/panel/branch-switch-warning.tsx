import { entityExistsOnBranch } from '../../../trainer/store/entity-versions.ts';
import { type BranchSwitch, switchBranch } from '../../../trainer/store/requests/saving.ts';
import { getTrainingSessionState, hasUnsavedChanges } from '../../../trainer/store/selectors.ts';
import { cancelSwitchBranch } from '../../../trainer/store/slices/branches.ts';
import { PrimaryButton, SecondaryButton } from '../../kit/buttons.tsx';
import { ModalDialog } from '../../kit/modal-dialog.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useSaveCheck } from '../toolbars/use-save-test.ts';

/** Asks what becomes of the steps before the session goes to a branch that would lose them, or has no such test. */
export function BranchSwitchWarning() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const branch = useAppSelector(state => state.branches.pendingBranchSwitch);
  const isChanged = useAppSelector(hasUnsavedChanges);
  const journey = useAppSelector(state => getTrainingSessionState(state).journey);
  const maySave = useSaveCheck();
  if (!branch) return null;

  const isOnBranch = entityExistsOnBranch(journey, branch);
  const go = (options?: Omit<BranchSwitch, 'type' | 'branch'>) => dispatch(switchBranch(branch, options));
  const { name } = branch;
  return (
    <ModalDialog
      open
      maxWidth="xs"
      title={text('branch.switch.title', { branch: name })}
      onClose={() => dispatch(cancelSwitchBranch())}
      actions={
        <>
          {isChanged && isOnBranch && (
            <>
              <SecondaryButton label={text('branch.switch.discard')} onClick={() => go()} />
              <SecondaryButton
                label={text('branch.switch.save')}
                onClick={() => (maySave() ? go({ saveBranchFirst: true }) : dispatch(cancelSwitchBranch()))}
              />
            </>
          )}
          <PrimaryButton
            label={text('branch.switch.bring')}
            onClick={() => go({ persistCurrentChanges: true })}
          />
        </>
      }
    >
      {text(isOnBranch ? 'branch.switch.changed' : 'branch.switch.missing', { branch: name })}
    </ModalDialog>
  );
}
