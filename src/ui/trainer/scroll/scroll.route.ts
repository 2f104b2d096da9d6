import { registerForm } from '../../shell/route.ts';

/** How far a screen or a list is scrolled. */
export default registerForm('scroll', () => import('./scroll-form.tsx'));
