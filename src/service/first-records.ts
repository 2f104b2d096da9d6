import { baseBranch, type Records } from './records.ts';

/** The one person that the local identity provider signs in. */
export const builtInUser = {
  id: 'sample-author',
  name: 'Sample Author',
  email: 'author@example.test',
  email_verified: true,
};

export type Role = 'editor' | 'viewer';

const accountId = 'sample-account';

/** The account may do everything that the application offers. */
const accountFeatures = [
  'mailbox',
  'pdf_steps',
  'accessibility_checks',
  'ai_assertion_steps',
  'generative_ai',
  'api_test_flows',
];

/** What a new service holds: an account with a workspace to work in and one that this person may only read. */
export function writeFirstRecords(records: Records) {
  if (records.find('user', builtInUser.id)) return;
  records.create('user', builtInUser);
  records.create('account', {
    id: accountId,
    name: 'Sample account',
    vorn_plan_type: 'enterprise',
    features: {},
    effective_features: accountFeatures.map(id => ({ id })),
  });
  const workspaces: { id: string; name: string; role: Role }[] = [
    { id: 'sample-workspace', name: 'Sample workspace', role: 'editor' },
    { id: 'shared-workspace', name: 'Shared workspace (read only)', role: 'viewer' },
  ];
  for (const { role, ...workspace } of workspaces) {
    records.create('workspace', { ...workspace, account_id: accountId, labs_features: {} });
    records.create('role', { id: `${builtInUser.id}:${workspace.id}`, role });
    records.create('branch', {
      id: `${workspace.id}-${baseBranch}`,
      name: baseBranch,
      organization_id: workspace.id,
      status: 'open',
    });
    records.create('databaseConnection', {
      id: `${workspace.id}-database`,
      name: 'Sample database',
      database_type: 'postgres',
      organization_id: workspace.id,
    });
    records.create('environment', {
      id: `${workspace.id}-environment`,
      name: 'Default',
      organization_id: workspace.id,
      variables: {},
    });
  }
}
