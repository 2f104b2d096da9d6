import { mappers } from '../define.ts';
import * as linkServers from '../link-servers.ts';

// biome-ignore format: one definition a line
export const {
  LinkAgentFromJSON, LinkAgentFromJSONTyped, LinkAgentToJSON, instanceOfLinkAgent,
  LinkAgentDistributionFormatEnumFromJSON, LinkAgentDistributionFormatEnumFromJSONTyped, LinkAgentDistributionFormatEnumToJSON,
  LinkAgentQueryResultFromJSON, LinkAgentQueryResultFromJSONTyped, LinkAgentQueryResultToJSON, instanceOfLinkAgentQueryResult,
  LinkServerSizeFromJSON, LinkServerSizeFromJSONTyped, LinkServerSizeToJSON,
  LinkLabelFromJSON, LinkLabelFromJSONTyped, LinkLabelToJSON, instanceOfLinkLabel,
  LinkServerFromJSON, LinkServerFromJSONTyped, LinkServerToJSON, instanceOfLinkServer,
  LinkServerConnectionFromJSON, LinkServerConnectionFromJSONTyped, LinkServerConnectionToJSON, instanceOfLinkServerConnection,
  LinkServerQueryResultFromJSON, LinkServerQueryResultFromJSONTyped, LinkServerQueryResultToJSON, instanceOfLinkServerQueryResult,
  LinkServerStartupParametersFromJSON, LinkServerStartupParametersFromJSONTyped, LinkServerStartupParametersToJSON, instanceOfLinkServerStartupParameters,
  LinkServerStartupRequestFromJSON, LinkServerStartupRequestFromJSONTyped, LinkServerStartupRequestToJSON, instanceOfLinkServerStartupRequest,
  MultipleLinkServerSelectResultFromJSON, MultipleLinkServerSelectResultFromJSONTyped, MultipleLinkServerSelectResultToJSON, instanceOfMultipleLinkServerSelectResult,
} = mappers(linkServers);
