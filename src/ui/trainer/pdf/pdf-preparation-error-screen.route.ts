/*
 * Binds the path to the error screen, whose code loads on demand.
 */
import { registerRoute } from '../../shell/route.ts';

export default registerRoute({
  within: 'trainer',
  path: 'pdf-test/error',
  load: () => import('./pdf-preparation-error-screen.tsx'),
});
