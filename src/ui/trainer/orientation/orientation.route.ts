import { registerForm } from '../../shell/route.ts';

/** Which way the device is held. */
export default registerForm('orientation', () => import('./orientation-form.tsx'), ['edit']);
