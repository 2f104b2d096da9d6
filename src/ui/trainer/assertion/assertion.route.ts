import { registerForm } from '../../shell/route.ts';

/** Checks an element, an address, a cookie, an e-mail or a variable, or opens a branch when the check holds. */
export default registerForm('assertion', () => import('./assertion-screen.tsx'));
