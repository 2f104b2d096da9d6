import { registerRoute } from '../../shell/route.ts';

export default registerRoute({
  within: 'trainer',
  path: 'new-branch',
  load: () => import('./create-branch.tsx'),
});
