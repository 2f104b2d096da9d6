import { registerForm } from '../../shell/route.ts';

/** The test rests for a fixed time. */
export default registerForm('wait', () => import('./wait-form.tsx'));
