import { failToStart, openDesktop } from './shell/open-desktop.ts';

const desktop = await openDesktop().catch(failToStart);
// Only now: its browser starts meanwhile, and loading keeps this process from everything else.
const { runApplication } = await import('./application.ts');
await runApplication(desktop).catch(failToStart);
