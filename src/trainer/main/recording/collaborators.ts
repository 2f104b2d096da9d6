import type { Flow, FlowItem } from '../../../model/steps/index.ts';
import type { StoreAction, Thunk } from '../../store/actions.ts';
import type { ReplayResponse } from '../../store/replay-response.ts';
import type { TrainingContext } from '../training-context.ts';

/** What recording needs of features that record steps themselves. Each puts its part in place at the start. */
export interface RecordingCollaborators {
  /** Runs the step at the cursor; resolves when the run is over. */
  runToNextVisibleStep(context: TrainingContext): Thunk<Promise<unknown>>;
  /** One result for each file of the event, in order: the new upload, or why there is none. */
  uploadFiles(workspaceId: string, event: FlowItem): Promise<(ReplayResponse & { id?: string })[]>;
  /** The training of a file input has ended. */
  recordUploadStep(): StoreAction | Thunk<unknown>;
  /** Fill the state with the workspace's files, and the upload cache with those of the test's steps. */
  fetchFileUploadsInWorkspace(workspaceId: string): Thunk<unknown>;
  fetchUploadFilesForReplay(flows: Flow[]): Thunk<unknown>;
}

const collaborators: Partial<RecordingCollaborators> = {};

export function setRecordingCollaborators(parts: Partial<RecordingCollaborators>): void {
  Object.assign(collaborators, parts);
}

export function collaborator<Name extends keyof RecordingCollaborators>(
  name: Name,
): RecordingCollaborators[Name] {
  const part = collaborators[name];
  if (!part) throw new Error(`The trainer core has been started without ${name}.`);
  return part as RecordingCollaborators[Name];
}
