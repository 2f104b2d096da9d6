import { failToStart, openDesktop } from './shell/open-desktop.ts';

// Its browser starts while the application loads: both take the same time.
const opening = openDesktop().catch(failToStart);
const { runApplication } = await import('./application.ts');
await runApplication(await opening);
