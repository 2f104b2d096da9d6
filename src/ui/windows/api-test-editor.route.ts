/*
 * Registers the editor's paths with a function that imports its routes.
 */
import { registerRoute } from '../shell/route.ts';

export default registerRoute({
  within: 'main',
  path: 'workspaces/:workspaceId/tests/*',
  load: () => import('./api-test-editor/editor-routes.tsx'),
});
