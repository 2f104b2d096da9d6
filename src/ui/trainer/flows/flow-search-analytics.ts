import type { QueryEntityByTaskParameters } from '../../../api/models/index.ts';
import { type StoreAction, segmentEventPayload } from '../../../trainer/store/action.ts';

const FLOW_SEARCH = 'Razarevo Flows Searched By Task';

/** A search for flows by what they do; without a response it has failed. */
export const flowSearchAnalyticsAction = (
  query: QueryEntityByTaskParameters,
  response: { flows?: readonly unknown[] | null } | undefined,
  location: string,
): StoreAction => ({
  type: FLOW_SEARCH,
  meta: segmentEventPayload(FLOW_SEARCH, {
    location,
    taskDescription: query.task_description,
    limit: query.limit,
    flowType: query.flow_type,
    mobilePlatform: query.mobile_platform,
    applicationId: query.application_id,
    numResults: response?.flows?.length,
    didError: !response,
  }),
});
