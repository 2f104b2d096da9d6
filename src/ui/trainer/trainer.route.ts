import { registerRoute } from '../shell/route.ts';

/** The trainer window: its step list, and below it one path for each form. */
export default registerRoute({ path: 'trainer/*', load: () => import('./trainer-main.tsx') });
