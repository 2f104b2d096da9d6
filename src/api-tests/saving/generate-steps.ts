import type { VornApiWrapper } from '../../api/client/index.ts';
import type { StepGenerationResponse } from '../../api/models/index.ts';
import { unbuilt } from '../document/unbuilt.ts';

export interface ApiTestGeneration {
  intent: string;
  apiDescription: string;
  applicationId?: string | undefined;
  environmentId?: string | undefined;
  sessionId?: string | undefined;
  workspaceId: string;
}

/** Asks the service for the steps of a test. `itemDefinitionToItem` makes requests of them. */
export async function requestApiTestGeneration(
  _getApiWrapper: () => Promise<VornApiWrapper>,
  _generation: ApiTestGeneration,
  _variables: Record<string, string>,
): Promise<StepGenerationResponse> {
  return unbuilt('requestApiTestGeneration');
}
