import { type Bench, best, now, painted } from '../../../test/bench.ts';
import { startTraining } from '../../browser/testing/training.ts';
import { OpenSecondaryWindowMessageEnum as Open } from '../../shell/channels/local-pages.ts';
import { makeMainPath, SETTINGS_PATH } from '../../shell/channels/routes.ts';

const rounds = 8;

/** From the request for a window until it shows its first control. */
const bench: Bench = async () => {
  const application = await startTraining();
  // Only now the addresses are known that these modules read when they load.
  const { createNewAppWindow } = await import('../../shell/windows/app-window.ts');
  const { openSecondaryWindowFor } = await import('../../shell/windows/secondary-windows.ts');
  const editors = new application.ApiTestEditorWindows();

  const open = async (ask: () => unknown, control = 'button'): Promise<number> => {
    const { desktop, Person } = application;
    const before = new Set(desktop.allWindows());
    const started = now();
    await ask();
    const window = desktop.allWindows().find(one => !before.has(one))!;
    const isThere = `document.querySelector('${control}')`;
    await new Person(window).until(`Boolean(${isThere})`, window.page);
    const shown = (await window.page.run(painted(isThere))) as number;
    window.destroy();
    return shown - started;
  };
  const windows: Record<string, () => Promise<number>> = {
    // The bare page needs neither React nor the store.
    bare: () => open(() => createNewAppWindow({ path: 'notice/index.html' }), 'h1'),
    Settings: () => open(() => createNewAppWindow({ path: makeMainPath(SETTINGS_PATH) })),
    'Release notes': () => open(() => openSecondaryWindowFor(Open.OPEN_RELEASE_NOTES), 'h2'),
    Variables: () => open(() => openSecondaryWindowFor(Open.OPEN_VARIABLES_VIEW_MESSAGE)),
    'New API test': () => open(() => editors.editApiTest({ workspaceId: 'sample-workspace' })),
  };
  const times = Object.fromEntries(Object.keys(windows).map(name => [name, [] as number[]]));
  try {
    for (let round = 0; round < rounds; round++) {
      for (const [name, measure] of Object.entries(windows)) times[name]!.push(await measure());
    }
  } finally {
    await application.end();
  }
  const { bare = [], ...others } = times;
  return {
    title: 'Windows, until they can be used',
    beside: 'a window with nothing but a sentence',
    aim: 'within 0.4 s, on a machine that does nothing else',
    figures: Object.entries(others).map(([name, taken]) => ({
      name: `${name}, until its window can be used`,
      ms: best(taken),
      besideMs: best(bare),
      atMost: { ms: 400 },
    })),
  };
};

export default bench;
