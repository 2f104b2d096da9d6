import { useRef, useState } from 'react';
import type { ApiTestFormValues } from '../../../../api-tests/document/types.ts';
import { messageOf } from '../../../../model/page/reporting.ts';
import { PrimaryButton, SecondaryButton } from '../../../kit/buttons.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { useNotice } from '../../../kit/notices.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { BranchSelector } from '../branches/branch-selector.tsx';
import { useBranches } from '../branches/use-branches.ts';
import { useSelectedStep } from '../document/contexts.ts';
import { useEditorDocument } from '../document/use-document.ts';
import type { useSaving } from '../saving/use-saving.tsx';
import { useWorkspace } from '../workspace/workspace.ts';

interface BranchControlProps {
  branchName: string;
  setBranchName: (branchName: string) => void;
  loadFromBranch?: (branchName: string) => Promise<ApiTestFormValues>;
  saving: Pick<ReturnType<typeof useSaving>, 'hasChanges' | 'setStored'>;
}

/** Another branch brings its own version of the test, unless the user takes the edited one along. */
export function BranchControl({ branchName, setBranchName, loadFromBranch, saving }: BranchControlProps) {
  const text = useText('trainer');
  const notify = useNotice();
  const store = useEditorDocument();
  const [, select] = useSelectedStep();
  const { workspaceId } = useWorkspace();
  const { branches, createBranch } = useBranches(workspaceId);
  const created = useRef<string>(undefined);
  const [wanted, setWanted] = useState<string>();
  const [opening, setOpening] = useState<string>();

  const bring = (branch: string) => {
    setWanted(undefined);
    setBranchName(branch);
  };
  const open = async (branch: string) => {
    setWanted(undefined);
    setOpening(branch);
    const before = store.document;
    try {
      const values = await loadFromBranch!(branch);
      // What was typed meanwhile is asked about like everything else.
      if (store.document !== before) return setWanted(branch);
      saving.setStored(values, branch);
      select({ stepSelected: false });
      store.replace(values);
      setBranchName(branch);
    } catch (error) {
      notify(text('apiTestEditor:branch.open.failed', { branch, message: messageOf(error) }), {
        kind: 'error',
      });
    } finally {
      setOpening(undefined);
    }
  };
  const choose = (branch: string) => {
    if (branch === branchName || opening) return;
    // A new branch begins with what is edited here, and a new test is on none.
    if (branch === created.current || !loadFromBranch) bring(branch);
    else if (saving.hasChanges()) setWanted(branch);
    else void open(branch);
  };
  return (
    <>
      <BranchSelector
        branches={branches}
        currentBranchName={opening ?? branchName}
        isOpening={opening !== undefined}
        setCurrentBranchName={choose}
        createBranch={async name => {
          await createBranch(name);
          created.current = name;
        }}
      />
      {wanted && (
        <ModalDialog
          open
          maxWidth="xs"
          title={text('branch.switch.title', { branch: wanted })}
          onClose={() => setWanted(undefined)}
          actions={
            <>
              <SecondaryButton label={text('branch.switch.discard')} onClick={() => void open(wanted)} />
              <PrimaryButton label={text('branch.switch.bring')} onClick={() => bring(wanted)} />
            </>
          }
        >
          {text('branch.switch.changed')}
        </ModalDialog>
      )}
    </>
  );
}
