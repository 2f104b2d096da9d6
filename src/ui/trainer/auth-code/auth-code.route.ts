import { registerForm } from '../../shell/route.ts';

/** The one-time code of the session's log-in goes into a field. */
export default registerForm('auth-code', () => import('./enter-auth-code-form.tsx'));
