import { registerForm } from '../../shell/route.ts';

/** The test goes to an address. */
export default registerForm('visit-url', () => import('./visit-url-form.tsx'));
