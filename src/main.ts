import { enableCompileCache } from 'node:module';
import { join } from 'node:path';
import { failToStart } from './shell/fail-to-start.ts';
import { dataFolder } from './shell/main/data-folder.ts';
import { openDesktop } from './shell/open-desktop.ts';

const desktop = await openDesktop().catch(failToStart);
// The next start reads what this one has compiled.
enableCompileCache(join(dataFolder(), 'compiled'));
// Only now: its browser starts meanwhile, and loading keeps this process from everything else.
const { runApplication } = await import('./application.ts');
await runApplication(desktop).catch(failToStart);
