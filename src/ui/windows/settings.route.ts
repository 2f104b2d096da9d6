import { SETTINGS_PATH } from '../../shell/channels/routes.ts';
import { registerRoute } from '../shell/route.ts';

export default registerRoute({
  within: 'main',
  path: SETTINGS_PATH,
  load: () => import('./settings/settings-window.tsx'),
});
