import { registerForm } from '../../shell/route.ts';

/** The size that the page has from this step on. */
export default registerForm('viewport', () => import('./set-viewport-form.tsx'));
