/*
 * Binds the path to the waiting screen, whose code loads on demand.
 */
import { registerRoute } from '../../shell/route.ts';

export default registerRoute({
  within: 'trainer',
  path: 'pdf-test/preparing',
  load: () => import('./pdf-preparing-screen.tsx'),
});
