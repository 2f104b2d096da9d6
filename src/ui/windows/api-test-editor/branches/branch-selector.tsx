import { useState } from 'react';
import type { Branch } from '../../../../api/models/index.ts';
import { BaseButton } from '../../../kit/buttons.tsx';
import { DropupAwareDropdown } from '../../../kit/dropdown.tsx';
import { later } from '../../../kit/later.tsx';
import type { DropdownItem } from '../../../kit/types.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import styles from './branches.module.css';

const CreateBranchDialog = later(async () => (await import('./create-branch-dialog.tsx')).CreateBranchDialog);

interface BranchSelectorProps {
  branches: readonly Branch[];
  createBranch: (branchName: string) => Promise<unknown>;
  currentBranchName: string;
  /** What the branch holds is not there yet. */
  isOpening?: boolean;
  setCurrentBranchName: (branchName: string) => void;
  fullWidth?: boolean;
  helperText?: string;
}

/** The branch to which the test is saved. */
export function BranchSelector({
  branches,
  createBranch,
  currentBranchName,
  isOpening = false,
  setCurrentBranchName,
  fullWidth = false,
  helperText,
}: BranchSelectorProps) {
  const text = useText('test');
  const [isNew, setNew] = useState(false);
  const toItem = (name: string): DropdownItem => ({
    key: `branch ${name}`,
    label: name === currentBranchName ? `* ${name}` : name,
    onClick: () => setCurrentBranchName(name),
  });
  const names = branches.flatMap(({ name }) => name ?? []);
  const others = names.filter(name => name !== currentBranchName);
  return (
    <div className={styles.selector}>
      <DropupAwareDropdown
        alignRight
        trainerHeight={window.innerHeight}
        ariaLabel={text('branch.menu.branch.selector')}
        menuClassName={styles.menu ?? ''}
        toggle={
          <BaseButton
            variant="text"
            color="neutral"
            startIcon={isOpening ? 'sync' : 'code-branch'}
            aria-busy={isOpening || undefined}
            label={currentBranchName}
            ariaLabel={`${text('branch.menu.branch.selector')}: ${currentBranchName}`}
            fullWidth={fullWidth}
            className={styles.pill ?? ''}
          />
        }
        items={[
          { key: 'new', label: text('branch.menu.new.branch'), icon: 'add', onClick: () => setNew(true) },
          { key: 'line-current', divider: true },
          ...(names.includes(currentBranchName) ? [toItem(currentBranchName)] : []),
          { key: 'line-others', divider: true },
          ...others.map(toItem),
        ]}
      />
      {helperText && <small>{helperText}</small>}
      {isNew && (
        <CreateBranchDialog
          isFree={name => !names.includes(name)}
          onClose={() => setNew(false)}
          createBranch={async name => {
            await createBranch(name);
            setCurrentBranchName(name);
          }}
        />
      )}
    </div>
  );
}
