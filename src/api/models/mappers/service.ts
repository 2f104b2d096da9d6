import { mappers } from '../define.ts';
import * as service from '../service.ts';

// biome-ignore format: one definition a line
export const {
  HealthCheckStatusFromJSON, HealthCheckStatusFromJSONTyped, HealthCheckStatusToJSON, instanceOfHealthCheckStatus,
  HealthCheckResponseFromJSON, HealthCheckResponseFromJSONTyped, HealthCheckResponseToJSON, instanceOfHealthCheckResponse,
  RazarevoInstallerInfoFromJSON, RazarevoInstallerInfoFromJSONTyped, RazarevoInstallerInfoToJSON, instanceOfRazarevoInstallerInfo,
  RazarevoPackagingFromJSON, RazarevoPackagingFromJSONTyped, RazarevoPackagingToJSON,
  RazarevoPlatformFromJSON, RazarevoPlatformFromJSONTyped, RazarevoPlatformToJSON,
} = mappers(service);
