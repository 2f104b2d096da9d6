import { registerForm, registerRoute } from '../../shell/route.ts';

export default [
  /** Files that an app finds on its device. */
  ...registerForm('push-file', () => import('./push-file-form.tsx')),
  registerRoute({
    within: 'trainer',
    path: 'push-file-uploads',
    load: () => import('./upload-selection.tsx'),
  }),
];
