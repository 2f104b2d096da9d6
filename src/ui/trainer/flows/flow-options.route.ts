import { registerForm } from '../../shell/route.ts';

/** With which values a test uses a flow, and how often. */
export default registerForm('flow-parameters', () => import('./flow-options-form.tsx'), ['edit']);
