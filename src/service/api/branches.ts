import { refuse } from '../answers.ts';
import { type BranchPlace, baseBranch, type Records, type StoredRecord } from '../records.ts';
import type { Collection } from './collection.ts';

/** What is on a branch goes with it: to its new name, out of sight when it is removed, and back when it comes back. */
function followBranch(records: Records, before: StoredRecord | undefined, after: StoredRecord | undefined) {
  const { id, organization_id: workspace = '' } = (after ?? before)!;
  const removed: BranchPlace = { name: `removed ${id}`, isHidden: true };
  const placeOf = (branch: StoredRecord | undefined): BranchPlace =>
    branch ? { name: String(branch.name) } : removed;
  const from = placeOf(before);
  const to = placeOf(after);
  if (from.name === to.name) return;
  if (from.name === baseBranch) refuse(409, `"${baseBranch}" can be neither removed nor renamed.`);
  const sameName = records.list('branch', workspace).filter(({ name }) => name === to.name);
  if (sameName.length > 1) refuse(409, `There is a branch "${to.name}" already.`);
  records.moveBranch(workspace, from, to);
}

export const branches: Collection = {
  kind: 'branch',
  list: '/branch',
  item: '/branch/:id',
  listKey: 'branches',
  required: ['name'],
  filters: { status: (branch, wanted) => wanted.includes(String(branch.status)) },
  changed: followBranch,
};
