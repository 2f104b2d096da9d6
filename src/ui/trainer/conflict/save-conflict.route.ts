import { registerRoute } from '../../shell/route.ts';

/** The window that comes up when somebody else has saved the test meanwhile. */
export default registerRoute({
  within: 'trainer',
  path: 'save-conflict',
  load: () => import('./save-conflict.tsx'),
});
