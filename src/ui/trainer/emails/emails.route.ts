import { registerForm, registerRoute } from '../../shell/route.ts';

export default [
  ...registerForm('email-step', () => import('./email-selector-form.tsx')),
  ...registerForm('email', () => import('./email-variable-form.tsx'), ['create']),
  ...registerForm('use-email', () => import('./mailbox-address-form.tsx'), ['create']),
  // A window of its own; meanwhile the trainer window says so.
  registerRoute({ within: 'trainer', path: 'inbox-viewer', load: () => import('./inbox-viewer.tsx') }),
  registerRoute({
    within: 'trainer',
    path: 'inbox-viewer-in-progress',
    load: () => import('./inbox-viewer-open.tsx'),
  }),
];
