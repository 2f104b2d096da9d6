import type { VornApiWrapper } from '../api/client/index.ts';
import { type Phrase, say } from '../model/page/index.ts';
import type { Session } from './session.ts';
import { Undecided } from './step-failure.ts';

/** What a session knows of the service. */
export type ServiceSession = Pick<Session, 'context' | 'service'>;

/** The service, for steps that need it. `what`: "Database queries". */
export function workspaceApi(
  session: ServiceSession,
  what: Phrase,
): { api: VornApiWrapper; workspaceId: string } {
  const workspaceId = session.context.journey.organization_id;
  if (!session.service || !workspaceId) {
    throw new Undecided(say`${what} need the service, and this run is not connected to a workspace.`);
  }
  return { api: session.service.api, workspaceId };
}
