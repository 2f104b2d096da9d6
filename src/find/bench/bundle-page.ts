import { build, type Rolldown } from 'vite';
import { pageScript } from '../../../bundles.config.ts';

/** What the benches of recognition do inside their pages, as one script that leaves `__recognition` there. */
export async function bundlePage(): Promise<string> {
  const config = pageScript('src/find/bench/page.ts', 'recognition');
  const bundles = await build({ ...config, build: { ...config.build, write: false } });
  const [{ output }] = bundles as [Rolldown.RolldownOutput];
  return output[0].code;
}
