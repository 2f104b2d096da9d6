import { registerRoute } from '../../shell/route.ts';

/** What the trainer window shows meanwhile. */
export default registerRoute({
  within: 'trainer',
  path: 'variables-view-in-progress',
  load: () => import('./variables-view-open.tsx'),
});
