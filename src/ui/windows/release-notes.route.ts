/*
 * Registers the release notes under their path within `main`, with a deferred import.
 */
import { RELEASE_NOTES_PATH } from '../../shell/channels/routes.ts';
import { registerRoute } from '../shell/route.ts';

export default registerRoute({
  within: 'main',
  path: RELEASE_NOTES_PATH,
  load: () => import('./release-notes/release-notes.tsx'),
});
