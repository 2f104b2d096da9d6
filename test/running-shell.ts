import { mkdirSync, rmSync } from 'node:fs';
import { join, resolve } from 'node:path';
import type { ServiceAddresses } from '../src/shell/config/service-addresses.ts';
import type { Surroundings } from '../src/shell/surroundings.ts';

/** Tests and benches run at the project's root, the latter as bundles. */
export const build = resolve('dist');

export interface ShellOptions {
  /** Holds the application's data and the downloads. */
  folder: string;
  addresses: ServiceAddresses;
  /** Where the system would keep secrets. */
  secrets: Map<string, string>;
  argv?: string[];
  surroundings?: Partial<Surroundings>;
  /** Links open in the browser that this account has chosen, and links to vorn are registered for it. */
  usesOtherPrograms?: boolean;
}

/** What tests take from the application; each start has modules of its own. */
const load = async () => ({
  ...(await import('../src/api-tests/main/editor-windows.ts')),
  ...(await import('../src/application.ts')),
  ...(await import('../src/platform/chrome/instance.ts')),
  ...(await import('../src/platform/testing/person.ts')),
  ...(await import('../src/shell/http/service-client.ts')),
  ...(await import('../src/shell/main/authenticator.ts')),
  ...(await import('../src/shell/main/state.ts')),
  ...(await import('../src/shell/main/updater.ts')),
  ...(await import('../src/shell/menus/internal-menu.ts')),
  ...(await import('../src/shell/open-desktop.ts')),
  ...(await import('../src/shell/settings/proxy-config.ts')),
  ...(await import('../src/shell/settings/settings.ts')),
  ...(await import('../src/shell/surroundings.ts')),
});

/** The application in this process, as users have it but for the secrets' place. A second start finds what the first one left. */
export async function startRunningShell(options: ShellOptions) {
  const { folder, addresses, secrets, argv = [] } = options;
  if (process.env.VITEST) (await import('vitest')).vi.resetModules();
  process.argv[1] = join(build, 'main', 'main.js');
  process.env.XDG_DOWNLOAD_DIR = join(folder, 'downloads');
  mkdirSync(process.env.XDG_DOWNLOAD_DIR, { recursive: true });
  const { addressVariables } = await import('../src/shell/config/service-addresses.ts');
  Object.assign(process.env, addressVariables(addresses));
  // As for users.
  process.env.DESKTOP_IS_DEV ??= '0';

  // The application's log is in its folder.
  for (const name of ['debug', 'log', 'info', 'warn', 'error'] as const) console[name] = () => {};
  // An earlier run in this same process would still answer there.
  rmSync(join(folder, 'vorn', 'instance'), { force: true });

  const shell = await load();
  const ended = Promise.withResolvers<number>();
  const desktop = await shell.openDesktop({
    dataFolder: join(folder, 'vorn'),
    argv,
    onEnd: ended.resolve,
    isAlone: !options.usesOtherPrograms,
  });
  const { store, sessions } = await shell.runApplication(desktop, {
    credentials: {
      get: async (_, account) => secrets.get(account),
      set: async (_, account, secret) => void secrets.set(account, secret),
    },
    surroundings: options.surroundings ?? {},
  });
  const window = shell.getMainWindow()!;
  return {
    ...shell,
    desktop,
    store,
    sessions,
    window,
    person: new shell.Person(window),
    view: () => shell.getVornAppView()!.page,
    /** Clicks in the window of the person's own browser that shows such an address, as soon as there is one. */
    async clickInBrowser(address: string, selector: string): Promise<void> {
      const { system } = desktop as any;
      const script = `Boolean(document.querySelector(${JSON.stringify(selector)}))
        && (setTimeout(() => document.querySelector(${JSON.stringify(selector)}).click()), true)`;
      for (const until = Date.now() + 20_000; Date.now() < until; ) {
        const { targetInfos } = await system.browser.send('Target.getTargets');
        const target = targetInfos.find(({ url }: { url: string }) => url.includes(address));
        const link = target && system.frames.get(target.targetId);
        if (await link?.run(script, true).catch(() => false)) return;
        await new Promise(resolve => setTimeout(resolve, 30));
      }
      throw new Error(`No window of the browser shows ${address} with ${selector}`);
    },
    async end() {
      clearInterval((shell.mainAuthenticator as any).timer);
      for (const open of desktop.allWindows()) open.destroy();
      await ended.promise;
    },
  };
}
export type RunningShell = Awaited<ReturnType<typeof startRunningShell>>;
