import { registerForm } from '../../shell/route.ts';

/** The test goes on as soon as an element is there. */
export default registerForm('wait-until', () => import('./wait-until-form.tsx'), ['create']);
