import { registerRoute } from '../../shell/route.ts';

/** The window that asks what becomes of unsaved steps when the trainer is closed. */
export default registerRoute({
  within: 'trainer',
  path: 'confirm-close',
  load: () => import('./close-confirmation.tsx'),
});
