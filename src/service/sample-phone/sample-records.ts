/*
 * Fixed records that describe the sample phones and the app on them, one of each for either
 * system. Versions and screen size come from the same constants as the capabilities of a
 * `PhoneSession`, so a client is told the same in both places.
 */
import { sampleApp, screenSize } from './sample-phone.ts';
import type { PhoneSystem } from './systems.ts';

export const systemVersions: Readonly<Record<PhoneSystem, string>> = { android: '14', ios: '18.2' };

/** The app that the sample phone has on it, for each system. */
export const sampleAppFiles: readonly { id: string; platform: PhoneSystem; [field: string]: string }[] = [
  {
    id: 'sample-invoices-app',
    name: 'Invoices',
    app_version: '1.0',
    platform: 'android',
    extension: 'apk',
    uri: sampleApp,
  },
  {
    id: 'sample-invoices-app-ios',
    name: 'Invoices',
    app_version: '1.0',
    platform: 'ios',
    extension: 'ipa',
    uri: sampleApp,
  },
];

/**
 * The dimensions are those of a picture in portrait: the page's size times `pixelRatio`.
 */
const common = { device_name: 'Sample phone', device_type: 'virtual', screen_dimensions: screenSize };

export const samplePhones = [
  {
    ...common,
    id: 'sample-phone',
    platform: 'android',
    os_version: systemVersions.android,
    android_configuration: { api_level: 34 },
  },
  { ...common, id: 'sample-phone-ios', platform: 'ios', os_version: systemVersions.ios },
] as const;
