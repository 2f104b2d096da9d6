import { registerRoute } from '../../shell/route.ts';

export default registerRoute({
  within: 'trainer',
  path: 'walkthrough-failed',
  load: () => import('./walkthrough-failure-screen.tsx'),
});
