import { expect, test, vi } from 'vitest';
import { FakeDesktop } from '../../platform/testing/fake-desktop.ts';
import { setDesktop } from '../desktop.ts';

test('usage events are sent in the name of the person who is logged in, with the application’s network', async () => {
  vi.stubEnv('VORN_ANALYTICS_KEY', 'write-key');
  const { setCurrentUser, TrackableEvent, trackEvent } = await import('./analytics.ts');
  const desktop = new FakeDesktop();
  setDesktop(desktop);
  const { requests } = desktop.session();
  setCurrentUser({ id: 'u1', name: 'Ann' });
  trackEvent(TrackableEvent.TroubleShootingMenu, { menuItem: 'Clear all app data' }, { 'Marketo V2': true });
  await vi.waitFor(() => expect(requests).not.toHaveLength(0), 5000);
  const { batch } = JSON.parse(String(requests[0]!.init.body));
  expect(batch).toMatchObject([
    { type: 'identify', userId: 'u1', traits: { name: 'Ann' } },
    {
      type: 'track',
      userId: 'u1',
      event: 'TroubleShootingMenu',
      properties: { menuItem: 'Clear all app data' },
      integrations: { 'Marketo V2': true },
    },
  ]);
});
