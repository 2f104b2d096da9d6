import type { VornApiWrapper } from '../../api/client/index.ts';
import { reasonOf } from '../../api/client/refusal.ts';
import type { StepGenerationResponse } from '../../api/models/index.ts';

interface ApiTestGeneration {
  intent: string;
  apiDescription: string;
  applicationId?: string | undefined;
  environmentId?: string | undefined;
  sessionId?: string | undefined;
  workspaceId: string;
}

/** Asks the service for the steps of a test. `itemDefinitionToItem` makes requests of them. */
export async function requestApiTestGeneration(
  getApiWrapper: () => Promise<VornApiWrapper>,
  { intent, apiDescription, workspaceId, ...context }: ApiTestGeneration,
  variables: Record<string, string>,
): Promise<StepGenerationResponse> {
  try {
    const api = await getApiWrapper();
    return await api.testGenerations.generateSteps(workspaceId, {
      intent,
      context: { ...context, api_description: apiDescription, variables, testType: 'api' },
    } as never);
  } catch (failure) {
    throw new Error(await reasonOf(failure), { cause: failure });
  }
}
