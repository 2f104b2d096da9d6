/*
 * Opens the desktop's editor for API tests, with a stored test or a new one. Both ways first read
 * the chosen environment and credentials in full, then send them in one message together with the
 * workspace and branch. The session serves these reads and is kept out of the message.
 */
import { type EditApiTestMessage, VornAppAction } from '../../shell/channels/web-application.ts';
import { tellDesktop } from './desktop.ts';
import type { NewTest } from './new-test.tsx';
import { read, type TestRecord } from './records.ts';
import type { Session } from './session.ts';

interface Opening {
  session: Session;
  workspaceId: string;
  branchName: string;
}

/** The editor runs its requests with what these records say. One that has gone is none. */
async function contextOf(session: Session, environmentId?: string, credentialsId?: string) {
  // Without an id nothing is requested, and a failed read gives undefined, so one lost record
  // neither rejects the pair below nor keeps the editor closed.
  const find = (path: string, id: string | undefined) =>
    id ? read<object>(session, `/${path}/${encodeURIComponent(id)}`).catch(() => undefined) : undefined;
  const [environmentOverride, credentials] = await Promise.all([
    find('environments', environmentId),
    find('credentials', credentialsId),
  ]);
  // A record that was not found leaves its key out altogether.
  return { ...(environmentOverride && { environmentOverride }), ...(credentials && { credentials }) };
}

const open = (message: EditApiTestMessage) => tellDesktop(VornAppAction.EDIT_API_TEST, message);

export async function editApiTest({ session, ...place }: Opening, test: TestRecord): Promise<void> {
  // Taken before the records are read, so that the time spent waiting for them is included.
  const editApiTestStartTime = Date.now();
  const context = await contextOf(session, test.environment_id, test.credentials_id);
  open({ ...place, ...context, testId: test.invariant_id, testName: test.name, editApiTestStartTime });
}

export async function newApiTest(
  { session, ...place }: Opening,
  { testName = '', url, environmentId, credentialsId }: Omit<NewTest, 'kind'>,
): Promise<void> {
  const context = await contextOf(session, environmentId, credentialsId);
  const test = {
    name: testName,
    test_type: 'api',
    organization_id: place.workspaceId,
    // Requests go on with a slash of their own.
    api_url: url.replace(/\/$/, ''),
  };
  open({ ...place, ...context, testName, test });
}
