import { registerForm } from '../../shell/route.ts';

/** What a downloaded file has to be. */
export default registerForm('download', () => import('./download-assertions-form.tsx'), ['edit']);
