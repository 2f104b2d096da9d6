import { registerForm } from '../../shell/route.ts';

/** An address that opens a place inside an app. */
export default registerForm('deep-link', () => import('./deep-link-form.tsx'));
