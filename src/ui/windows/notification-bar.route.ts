/*
 * Registers the update bar under its path within `main`, with a deferred import.
 */
import { NOTIFICATION_BAR_PATH } from '../../shell/channels/routes.ts';
import { registerRoute } from '../shell/route.ts';

export default registerRoute({
  within: 'main',
  path: NOTIFICATION_BAR_PATH,
  load: () => import('./notification-bar/notification-bar.tsx'),
});
