import { registerForm } from '../../shell/route.ts';

const chooser = () => import('./condition-chooser.tsx');

/** On what the steps of a branch depend. */
export default [
  ...registerForm('conditional-if', async () => ({ default: (await chooser()).IfChooser }), ['create']),
  ...registerForm('conditional-else-if', async () => ({ default: (await chooser()).ElseIfChooser }), [
    'create',
  ]),
];
