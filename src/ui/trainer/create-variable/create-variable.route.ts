import { registerForm } from '../../shell/route.ts';

/** Keeps a text, something of the page or the result of a snippet under a name, for the steps that follow. */
export default registerForm('variable', () => import('./create-variable-form.tsx'));
