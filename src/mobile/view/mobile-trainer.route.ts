import { registerRoute } from '../../ui/shell/route.ts';

/** The window of a session on a device: its screen, and the trainer beside it. */
export default registerRoute({
  path: 'mobileTrainer/*',
  load: () => import('./mobile-trainer-main.tsx'),
});
