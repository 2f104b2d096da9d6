import { registerForm } from '../../shell/route.ts';

/** By what a step finds its element again. */
export default registerForm('find-criteria', () => import('./find-criteria-quick-edit-form.tsx'), ['edit']);
