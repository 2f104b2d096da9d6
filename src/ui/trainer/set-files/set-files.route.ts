import { registerForm } from '../../shell/route.ts';

/** A file of the workspace for a field of the page that takes files. */
export default registerForm('file-upload', () => import('./set-files-form.tsx'));
