import { registerForm } from '../../shell/route.ts';

/** A tap or a long press on an element of an app. */
export default registerForm('tap', () => import('./tap-form.tsx'));
