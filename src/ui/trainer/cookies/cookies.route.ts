import { registerForm } from '../../shell/route.ts';

/** Cookies that the test brings along or takes away. */
export default [
  ...registerForm('set-cookie', () => import('./set-cookie-form.tsx')),
  ...registerForm('remove-cookie', () => import('./remove-cookie-form.tsx')),
];
