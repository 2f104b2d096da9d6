import { registerForm } from '../../shell/route.ts';

/** A message in the log of each run. */
export default registerForm('echo', () => import('./echo-step-form.tsx'));
