import { hasVirtualDisplays, startVirtualDisplay } from '../scripts/workshop.mjs';

if (hasVirtualDisplays()) await startVirtualDisplay();
