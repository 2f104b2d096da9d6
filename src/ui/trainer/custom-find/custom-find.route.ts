import { registerForm } from '../../shell/route.ts';

/** A step whose element is found by a query that the user writes. */
export default registerForm('custom-find', () => import('./custom-find-form.tsx'));
