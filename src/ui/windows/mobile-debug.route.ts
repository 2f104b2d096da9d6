/*
 * Registers the path of the mobile debug window, with a deferred import of its view.
 */
import { registerRoute } from '../shell/route.ts';

export default registerRoute({
  path: 'mobileDebugView/*',
  load: () => import('./mobile-debug/mobile-debug-view.tsx'),
});
