import { GUIDED_WALKTHROUGH_MARKER, TRAINER_WINDOW_MARKER } from '../channels/local-pages.ts';
import { desktop } from '../desktop.ts';
import { getLanguage } from '../settings/settings.ts';
import { IS_USING_ADVANCED_INSTALLER } from './installer.ts';

export enum SupportedPlatforms {
  windows = 'windows',
  macos = 'macos',
  linux = 'linux',
  unknown = 'unknown',
}

const platforms: Partial<Record<NodeJS.Platform, SupportedPlatforms>> = {
  win32: SupportedPlatforms.windows,
  darwin: SupportedPlatforms.macos,
  linux: SupportedPlatforms.linux,
};

export const platform = platformOf(process.platform);
/** For builds that come with the advanced installer. */
export const advancedInstaller = platform === SupportedPlatforms.windows && IS_USING_ADVANCED_INSTALLER;

function platformOf(system: NodeJS.Platform): SupportedPlatforms {
  const known = platforms[system];
  if (!known) console.error(`Unsupported platform detected: "${system}"`);
  return known ?? SupportedPlatforms.unknown;
}

/** `DESKTOP_IS_DEV` decides where it is set; otherwise an unpackaged application is in development. */
export function isRunningInDevServer(): boolean {
  const flag = process.env.DESKTOP_IS_DEV;
  return flag === undefined ? !desktop().isPackaged : Number.parseInt(flag, 10) === 1;
}

/** For hosts that leave something out under a test harness. */
export function areWeInTestMode(): boolean {
  return process.env.VITEST_WORKER_ID !== undefined || process.env.VORN_TEST_SHARD !== undefined;
}

/** What every local page is told before its scripts run. */
export function buildProcessArgs(isTrainer = false, isGuidedWalkthrough = false): string[] {
  return [
    `lang=${getLanguage()}`,
    ...(isTrainer ? [TRAINER_WINDOW_MARKER] : []),
    ...(isTrainer && isGuidedWalkthrough ? [GUIDED_WALKTHROUGH_MARKER] : []),
  ];
}
