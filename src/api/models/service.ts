/*
 * Describes health check results and installer data, with enumerations for packaging and platform
 * names. HealthCheckStatus is declared first because HealthCheckResponse lists it.
 */
import { answer, enumeration, flag, listOf, model, number, required, text, type ValueOf } from './define.ts';

export type HealthCheckStatus = ValueOf<typeof HealthCheckStatus>;
export const HealthCheckStatus = answer({
  health_check_name: required(text),
  is_healthy: required(flag),
  message: text,
});

/**
 * Every field is required, but nothing here derives the totals from checks, so whoever builds a
 * response must keep them consistent: two passing checks and one failing give 2 and 1.
 */
export type HealthCheckResponse = ValueOf<typeof HealthCheckResponse>;
export const HealthCheckResponse = answer({
  is_healthy: required(flag),
  healthy_count: required(number),
  unhealthy_count: required(number),
  checks: required(listOf(HealthCheckStatus)),
});

export type RazarevoInstallerInfo = ValueOf<typeof RazarevoInstallerInfo>;
export const RazarevoInstallerInfo = model({
  version: required(text),
  url: required(text),
});

export type RazarevoPackaging = ValueOf<typeof RazarevoPackaging>;
export const RazarevoPackaging = enumeration('appimage', 'deb', 'pacman', 'rpm', 'targz');

export type RazarevoPlatform = ValueOf<typeof RazarevoPlatform>;
export const RazarevoPlatform = enumeration('windows', 'windows-advanced', 'macos', 'macos-arm64', 'linux');
