import { refuse } from '../answers.ts';
import type { Role } from '../first-records.ts';
import type { Records } from '../records.ts';

/** Who may read and change what: a person works in the workspaces in which they have a role. */
export class Access {
  constructor(
    private readonly records: Records,
    readonly userId: string,
  ) {}

  roleIn(workspace: string): Role | undefined {
    return this.records.find('role', `${this.userId}:${workspace}`)?.role as Role | undefined;
  }

  mayRead(workspace: string | undefined) {
    if (!workspace || !this.roleIn(workspace)) refuse(403, 'You have no access to this workspace.');
  }

  mayChange(workspace: string | undefined) {
    this.mayRead(workspace);
    if (this.roleIn(workspace!) !== 'editor') refuse(403, 'You may read this workspace, but not change it.');
  }
}
