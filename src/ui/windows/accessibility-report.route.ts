/*
 * Registers the report's path with a function that imports its page.
 */
import { registerRoute } from '../shell/route.ts';

export default registerRoute({
  within: 'main',
  path: 'accessibility/:runId/:reportId',
  load: () => import('./accessibility-report/accessibility-report-page.tsx'),
});
