import { sampleApp, screenSize } from './sample-phone.ts';

/** The app that the sample phone has on it. */
export const sampleAppFile = {
  id: 'sample-invoices-app',
  name: 'Invoices',
  app_version: '1.0',
  platform: 'android',
  extension: 'apk',
  uri: sampleApp,
};

export const samplePhoneConfiguration = {
  id: 'sample-phone',
  device_name: 'Sample phone',
  device_type: 'virtual',
  platform: 'android',
  os_version: '14',
  screen_dimensions: screenSize,
  android_configuration: { api_level: 34 },
};
