import { registerForm } from '../../shell/route.ts';

/** What the service's AI is to write steps for. */
export default registerForm('generated-steps', () => import('./generated-steps-form.tsx'));
