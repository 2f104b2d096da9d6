import { homedir } from 'node:os';
import { join } from 'node:path';

const APP_NAME = 'vorn';

/** Where systems of this kind keep what applications remember for a person. */
export function dataFolder({ env, platform }: Pick<NodeJS.Process, 'env' | 'platform'> = process): string {
  const home = homedir();
  if (platform === 'darwin') return join(home, 'Library', 'Application Support', APP_NAME);
  if (platform === 'win32') return join(env.APPDATA ?? join(home, 'AppData', 'Roaming'), APP_NAME);
  return join(env.XDG_CONFIG_HOME || join(home, '.config'), APP_NAME);
}

/** Where the local service keeps people's tests. Who deletes their settings keeps these. */
export function testsFolder({ env, platform }: Pick<NodeJS.Process, 'env' | 'platform'> = process): string {
  if (platform === 'darwin' || platform === 'win32') return join(dataFolder({ env, platform }), 'service');
  return join(env.XDG_DATA_HOME || join(homedir(), '.local', 'share'), APP_NAME, 'service');
}
