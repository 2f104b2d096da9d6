import { homedir } from 'node:os';
import { join } from 'node:path';

const APP_NAME = 'vorn';

/** Where systems of this kind keep what applications remember for a person. */
export function dataFolder({ env, platform } = process): string {
  const home = homedir();
  if (platform === 'darwin') return join(home, 'Library', 'Application Support', APP_NAME);
  if (platform === 'win32') return join(env.APPDATA ?? join(home, 'AppData', 'Roaming'), APP_NAME);
  return join(env.XDG_CONFIG_HOME || join(home, '.config'), APP_NAME);
}
