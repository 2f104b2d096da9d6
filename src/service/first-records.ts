import { sampleConnection } from './databases.ts';
import { baseBranch, type Records } from './records.ts';
import { type FirstRecord, type Sites, sampleRecords, sampleWorkspace } from './sample-workspace.ts';

/** The one person that the local identity provider signs in. */
export const builtInUser = {
  id: 'sample-author',
  name: 'Sample Author',
  email: 'author@example.test',
  email_verified: true,
};

export type Role = 'editor' | 'viewer';

const accountId = 'sample-account';

/** Everything that the application offers but what asks a language model: there is none here. */
const accountFeatures = ['mailbox', 'pdf_steps', 'accessibility_checks', 'api_test_flows'];

const workspaces: { id: string; name: string; role: Role }[] = [
  { id: sampleWorkspace, name: 'Sample workspace', role: 'editor' },
  { id: 'shared-workspace', name: 'Shared workspace (read only)', role: 'viewer' },
];

/** An account with a workspace to work in, full of samples, and one that this person may only read. */
function firstRecords(sites: Sites): FirstRecord[] {
  const account = {
    id: accountId,
    name: 'Sample account',
    vorn_plan_type: 'enterprise',
    features: {},
    effective_features: accountFeatures.map(id => ({ id })),
  };
  const ofWorkspaces = workspaces.flatMap(({ role, ...workspace }): FirstRecord[] => {
    const { id: organization_id } = workspace;
    const own = (id: string, name: string, fields: object) => ({
      id: `${organization_id}-${id}`,
      name,
      organization_id,
      ...fields,
    });
    return [
      ['workspace', { ...workspace, account_id: accountId, labs_features: {} }],
      ['role', { id: `${builtInUser.id}:${organization_id}`, role }],
      ['branch', own(baseBranch, baseBranch, { status: 'open' })],
      ['environment', own('environment', 'Default', { variables: {} })],
      ['databaseConnection', own('database', 'Sample database', sampleConnection)],
    ];
  });
  return [['user', builtInUser], ['account', account], ...ofWorkspaces, ...sampleRecords(sites)];
}

/** Writes what is missing. What somebody has changed or removed stays as they left it. */
export function writeFirstRecords(records: Records, sites: Sites): void {
  records.transaction(() => {
    for (const [kind, record] of firstRecords(sites)) {
      if (!records.isTaken(kind, record.id)) records.create(kind, record);
    }
  });
}
