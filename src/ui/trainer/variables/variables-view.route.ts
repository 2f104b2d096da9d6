import { registerRoute } from '../../shell/route.ts';

/** All variables of the session, in a window of their own. */
export default registerRoute({
  within: 'trainer',
  path: 'variables',
  load: () => import('./variables-view.tsx'),
});
