import { BASE_API_URL, RAZAREVO_PACKAGING } from '../config/constants.ts';
import { IS_USING_ADVANCED_INSTALLER } from '../config/installer.ts';
import { SupportedPlatforms } from '../config/platform.ts';
import { getCurrentApiClient, type VornApiClient } from './service-client.ts';

interface LatestVersion {
  version: string;
  url: string;
}

interface Build {
  architecture: string;
  isAdvancedInstaller: boolean;
  packaging: string;
}

/** The service keeps a newest version for each way in which the application is built. */
export function latestVersionPath(platform: SupportedPlatforms, build: Build): string {
  const isAdvanced = platform === SupportedPlatforms.windows && build.isAdvancedInstaller;
  const isArmMac = platform === SupportedPlatforms.macos && build.architecture === 'arm64';
  const variant = `${isAdvanced ? '-advanced' : ''}${isArmMac ? '-arm64' : ''}`;
  const packaging = build.packaging && `&packaging=${build.packaging}`;
  return `/razarevo/latest?platform=${platform}${variant}${packaging}`;
}

export async function fetchLatestAppVersion(
  platform: SupportedPlatforms,
  { httpClient }: VornApiClient = getCurrentApiClient(),
  timeoutMs?: number,
): Promise<LatestVersion> {
  const path = latestVersionPath(platform, {
    architecture: process.arch,
    isAdvancedInstaller: IS_USING_ADVANCED_INSTALLER,
    packaging: RAZAREVO_PACKAGING,
  });
  const { data } = await httpClient.get<LatestVersion>(
    `${BASE_API_URL}${path}`,
    timeoutMs ? { timeoutMs } : {},
  );
  return { version: data.version, url: data.url };
}
