import { registerForm, registerRoute } from '../../shell/route.ts';

/** A window of its own; meanwhile the trainer window says so. */
export default [
  ...registerForm('http-request', () => import('./request-editor.tsx')),
  registerRoute({
    within: 'trainer',
    path: 'http-request-editor-in-progress',
    load: () => import('./request-editor-open.tsx'),
  }),
];
