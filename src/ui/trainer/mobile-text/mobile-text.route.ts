import { registerForm } from '../../shell/route.ts';

/** A text for a field of an app. */
export default registerForm('mobile-text', () => import('./mobile-text-form.tsx'), ['edit']);
