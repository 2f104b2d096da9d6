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
  /** Before the first window opens. */
  prepare?: (modules: ShellModules) => void;
}

/** What a test takes from the application; each start has modules of its own. */
async function load() {
  const modules = await Promise.all([
    import('../src/shell/start.ts'),
    import('../src/shell/open-desktop.ts'),
    import('../src/shell/prepare.ts'),
    import('../src/shell/trainer-services.ts'),
    import('../src/shell/main/state.ts'),
    import('../src/shell/main/authenticator.ts'),
    import('../src/shell/main/updater.ts'),
    import('../src/shell/menus/internal-menu.ts'),
    import('../src/shell/settings/settings.ts'),
    import('../src/shell/settings/proxy-config.ts'),
    import('../src/trainer/main/desktop-store-port.ts'),
    import('../src/trainer/main/shell-actions.ts'),
    import('../src/trainer/main/start.ts'),
    import('../src/platform/person.ts'),
    import('../src/platform/chrome/instance.ts'),
    import('../src/browser/test-browser-sessions.ts'),
    import('../src/api-tests/main/editor-windows.ts'),
    import('../src/runs/local-runs.ts'),
    import('../src/shell/http/service-client.ts'),
    import('../src/mobile/mobile-trainer.ts'),
    import('../src/shell/surroundings.ts'),
    import('../src/mobile/main/session/execution.ts'),
  ]);
  const [start, opening, preparing, services, state, authenticator, updater, menu, settings, proxy, ...more] =
    modules;
  const [storePort, actions, trainer, person, instance, browser, apiTests, runs, client, ...others] = more;
  const [mobile, surroundings, execution] = others;
  return {
    ...{
      ...start,
      ...opening,
      ...preparing,
      ...services,
      ...state,
      ...authenticator,
      ...updater,
      ...menu,
      ...settings,
      ...proxy,
    },
    ...{
      ...storePort,
      ...actions,
      ...trainer,
      ...person,
      ...instance,
      ...browser,
      ...apiTests,
      ...runs,
      ...client,
      ...mobile,
      ...surroundings,
      ...execution,
    },
  };
}
type ShellModules = Awaited<ReturnType<typeof load>>;

/** The shell in this process, with the real desktop and the real store. A second start finds what the first one left. */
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
  const desktop = await shell.openDesktop({ dataFolder: join(folder, 'vorn'), argv, onEnd: ended.resolve });
  await shell.prepareMainProcess(desktop, {
    get: async (_, account) => secrets.get(account),
    set: async (_, account, secret) => void secrets.set(account, secret),
  });
  options.prepare?.(shell);
  const { context, testBrowser, sessions } = shell.createTestBrowserSessions();
  const store = shell.startTrainerCore({
    ports: {
      ...shell.trainerServices,
      store: shell.desktopStorePort(desktop),
      testBrowser: shell.withDevice(testBrowser),
    },
    context,
  });
  await shell.startShell(desktop, {
    store,
    actions: shell.shellActions,
    testBrowser: sessions,
    apiTestEditor: new shell.ApiTestEditorWindows(),
    localRuns: shell.localRuns,
    mobile: shell.createMobileTrainer(),
    ...options.surroundings,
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
