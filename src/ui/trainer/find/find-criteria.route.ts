import { registerRoute } from '../../shell/route.ts';

/** The quick edit of how a step finds its element. */
export default registerRoute({
  within: 'trainer',
  path: 'find-criteria/edit/:stepIndex',
  load: () => import('./find-criteria-quick-edit-form.tsx'),
});
