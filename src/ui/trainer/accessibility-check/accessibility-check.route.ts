import { registerForm } from '../../shell/route.ts';

/** Whether everybody can use the page. */
export default registerForm('accessibility-check', () => import('./accessibility-check-form.tsx'));
