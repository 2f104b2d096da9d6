import { enableCompileCache } from 'node:module';
import { join } from 'node:path';
import { dataFolder } from './shell/main/data-folder.ts';
import { failToStart, openDesktop } from './shell/open-desktop.ts';

// The next start reads what this one has compiled.
enableCompileCache(join(dataFolder(), 'compiled'));
const desktop = await openDesktop().catch(failToStart);
// Only now: its browser starts meanwhile, and loading keeps this process from everything else.
const { runApplication } = await import('./application.ts');
await runApplication(desktop).catch(failToStart);
