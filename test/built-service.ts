import { cpSync } from 'node:fs';
import { join } from 'node:path';
import { type RunningService, startService } from '../src/service/service.ts';
import { build } from './running-shell.ts';

/** The local service with all that is built for it. A shop of one's own may change. */
export function startBuiltService(
  folder: string,
  { ownShop = false, port = 0 } = {},
): Promise<RunningService> {
  const builtShop = join(build, 'sample-shop');
  const shop = ownShop ? join(folder, 'shop') : builtShop;
  if (ownShop) cpSync(builtShop, shop, { recursive: true });
  return startService({
    port,
    dataFolder: join(folder, 'service'),
    webApplicationFolder: join(build, 'web-application'),
    staticFolder: join(build, 'static'),
    sampleShopFolder: shop,
    samplePhoneFolder: join(build, 'sample-phone'),
    guideAgentFolder: join(build, 'page/guide-agent'),
  });
}
