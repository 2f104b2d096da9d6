import { registerForm, registerRoute } from '../../shell/route.ts';

const load = () => import('./snippet-editor-container.tsx');

export default [
  ...registerForm('snippet', () => import('./javascript-step-form.tsx')),
  // Windows of their own: the code, and values that are too long for their fields.
  registerRoute({ within: 'trainer', path: 'code-editor', load }),
  registerRoute({ within: 'trainer', path: 'code-editor/:stepIndex', load }),
  registerRoute({ within: 'trainer', path: 'preview', load: () => import('./output-preview.tsx') }),
];
