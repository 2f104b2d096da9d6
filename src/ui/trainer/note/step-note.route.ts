import { registerRoute } from '../../shell/route.ts';

/** The user's own words for a step, and a note about it. */
export default registerRoute({
  within: 'trainer',
  path: 'annotations/edit/:stepIndex',
  load: () => import('./step-note-form.tsx'),
});
