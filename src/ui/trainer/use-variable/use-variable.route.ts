import { registerForm } from '../../shell/route.ts';

/** Puts the value of a variable into a field, or visits the address in it. */
export default registerForm('use-variable', () => import('./use-variable-flow.tsx'), ['create']);
