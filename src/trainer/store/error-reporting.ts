/*
 * Adds the user and the running training session to the payload of the error reporter, and leaves
 * its configuration alone while the user has no email.
 */
import type { User } from '../../api/models/index.ts';
import { RollbarUtil } from '../../model/page/index.ts';
import type { TrainingSession } from './slices/training.ts';

/** Later reports tell who trains which test. */
export function initializeErrorReportingForUser(
  user: Partial<User> | undefined,
  session: Partial<TrainingSession> | undefined,
): void {
  if (!user?.email) return;
  // The ids belong to a session that has an id; before that an empty object is sent.
  const trainingSession = session?.id
    ? {
        journeyId: session.journey?.id,
        organizationId: session.organizationId,
        trainingSessionId: session.id,
      }
    : {};
  RollbarUtil.configure({ payload: { person: { id: user.id, email: user.email }, trainingSession } });
}
