import { registerForm, registerRoute } from '../../shell/route.ts';

/** A window of its own; meanwhile the trainer window says so. */
export default [
  ...registerForm('database-query', () => import('./query-editor.tsx')),
  registerRoute({
    within: 'trainer',
    path: 'database-query-editor-in-progress',
    load: () => import('./query-editor-open.tsx'),
  }),
];
