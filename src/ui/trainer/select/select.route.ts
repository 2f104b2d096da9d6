import { registerForm } from '../../shell/route.ts';

/** Which option of a list a step chooses. */
export default registerForm('select', () => import('./edit-select-form.tsx'), ['edit']);
