import { registerForm } from '../../shell/route.ts';

/** Which keys a step presses. */
export default registerForm('key-press', () => import('./key-press-form.tsx'), ['edit']);
