import { registerRoute } from '../../shell/route.ts';

export default registerRoute({
  within: 'trainer',
  path: 'test-details',
  load: () => import('./test-details-form.tsx'),
});
