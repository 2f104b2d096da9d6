/*
 * Binds the path to the question, whose code loads on demand.
 */
import { registerRoute } from '../../shell/route.ts';

export default registerRoute({
  within: 'trainer',
  path: 'pdf-test/prompt',
  load: () => import('./pdf-testing-prompt.tsx'),
});
