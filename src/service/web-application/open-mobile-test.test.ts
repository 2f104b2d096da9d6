/*
 * Checks that findTarget finds the device and app a mobile test was trained with, and gives
 * undefined when either is gone. The device lists are replaced by fixed ones, so each case depends
 * on the training info alone.
 */
import { expect, test, vi } from 'vitest';
import { findTarget } from './open-mobile-test.ts';
import type { TestRecord } from './records.ts';

const pixel = { key: 'p', name: 'Pixel 7', platform: 'android', localDevice: { name: 'Pixel 7' } };
const cloud = {
  key: 'c',
  name: 'Cloud phone',
  platform: 'android',
  mobileDeviceConfiguration: { id: 'c', device_name: 'Cloud phone' },
};
// Vitest moves these mocks above the imports. The lists can still use pixel and cloud, because
// their functions run later, inside the tests.
vi.mock('./desktop.ts', () => ({}));
vi.mock('./devices.ts', () => ({
  // The iOS twin comes first, so a search by name alone would return the wrong device.
  readLocalDevices: async () => [{ ...pixel, platform: 'ios' }, pixel],
  readServiceDevices: async () => [cloud],
  readAppFiles: async () => [{ id: 'first' }, { id: 'app' }],
}));

// The second and fifth cases name a device that exists only in the other list, and the fourth an
// app file that is gone.
test.each([
  [
    { is_cloud_training: false, device_name: 'Pixel 7', app_file_name: 'a.apk' },
    { device: pixel, appFile: 'a.apk' },
  ],
  [{ is_cloud_training: false, device_name: 'Cloud phone', app_file_name: 'a.apk' }, undefined],
  [
    { is_cloud_training: true, device_name: 'Cloud phone', app_file_id: 'app' },
    { device: cloud, appFileId: 'app' },
  ],
  [{ is_cloud_training: true, device_name: 'Cloud phone', app_file_id: 'gone' }, undefined],
  [{ is_cloud_training: true, device_name: 'Pixel 7', app_file_id: 'app' }, undefined],
])('a test that was trained with %o goes on with the same, or with none', async (info, target) => {
  const record = { mobile_platform: 'android', mobile_training_info: info } as TestRecord;
  expect(await findTarget({} as never, record)).toEqual(target);
});
