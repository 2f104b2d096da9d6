import { registerForm } from '../../shell/route.ts';

/** Files that an app finds on its device. */
export default registerForm('push-file', () => import('./push-file-form.tsx'));
