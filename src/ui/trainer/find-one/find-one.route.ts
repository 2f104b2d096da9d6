import { registerForm } from '../../shell/route.ts';

/** What a recorded step does to which element. */
export default registerForm('find', () => import('./find-one-form.tsx'), ['edit']);
