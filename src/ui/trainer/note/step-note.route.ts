import { registerForm } from '../../shell/route.ts';

/** The user's own words for a step, and a note about it. */
export default registerForm('annotations', () => import('./step-note-form.tsx'), ['edit']);
