/*
 * Registers the run output within `main`; the run's type is required, its id optional.
 */
import { OUTPUT_PATH } from '../../shell/channels/routes.ts';
import { registerRoute } from '../shell/route.ts';

export default registerRoute({
  within: 'main',
  path: `${OUTPUT_PATH}/:runType/:runId?`,
  load: () => import('./run-output/run-output-window.tsx'),
});
