/*
 * Starts the service on a new temporary folder, logs in and returns the addresses, the token and
 * an API client that uses it. The shell's own HTTP code gets the same token through a shared
 * accessor, which a second start would replace.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { VornApiWrapper } from '../src/api/client/index.ts';
import { startService } from '../src/service/service.ts';
import { setAccessTokenAccessor } from '../src/shell/http/access-token.ts';
import { logIn } from './log-in.ts';

/** The local service with its sample data, and somebody who has logged in. */
export async function startLocalService(webApplicationFolder = 'src/service/web-application') {
  const folder = mkdtempSync(join(tmpdir(), 'local-service-'));
  const { addresses, close } = await startService({
    dataFolder: folder,
    webApplicationFolder,
    staticFolder: folder,
    sampleShopFolder: 'src/service/sample-shop',
    samplePhoneFolder: 'dist/sample-phone',
  });
  const { access_token: authToken } = await logIn(addresses);
  setAccessTokenAccessor(async () => authToken);
  return {
    addresses,
    dataFolder: folder,
    accessToken: authToken as string,
    api: new VornApiWrapper({ authType: 'id_token', authToken, apiBaseUrl: addresses.api }),
    async close() {
      // The service's close from above, not this method; it ends before its folder is removed.
      await close();
      rmSync(folder, { recursive: true });
    },
  };
}
