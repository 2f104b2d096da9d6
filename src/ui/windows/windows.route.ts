import { registerRoute } from '../shell/route.ts';

export default registerRoute({ path: 'main/*', load: () => import('./secondary-windows-root.tsx') });
