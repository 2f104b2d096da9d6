/*
 * Times what somebody waits for in training: starting a test, saving it and choosing a row of a
 * data table. A single training serves all measurements, and their order matters: the new
 * workspace is timed first, then its folder is filled, and what follows runs in the grown one.
 * Each measurement returns lists of milliseconds with one entry per round, which are reduced to
 * one number per figure and set beside the smaller case.
 */
import { join } from 'node:path';
import { type Bench, best, now } from '../../test/bench.ts';
import { growWorkspace } from '../service/testing/grown-workspace.ts';
import { OpenSecondaryWindowMessageEnum } from '../shell/channels/local-pages.ts';
import { TrainerMessageToUiAction } from '../shell/channels/web-application.ts';
import { duplicateFlowItem } from '../trainer/store/slices/recording-state/actions.ts';
import { startTraining, type Training } from './testing/training.ts';

const rounds = 3;
/** Waits that nobody feels are no matter, however many times longer than others they are. */
const feltMs = 100;

/** What training waits for in a workspace of years. */
const bench: Bench = async () => {
  const training = await startTraining();
  try {
    // The measurements wait for test names in the list, which has to be open before the first of
    // them.
    await logInToList(training);
    const small = await measure(training, 'New');
    // Has to stand between the two measurements, as nothing here makes the workspace small again.
    growWorkspace(join(training.folder, 'service'));
    const grown = await measure(training, 'Grown');
    const [short = [], long = []] = await measureSaves(training, [100, 3_000]);
    // The elements are awaited one after the other, so the two tables never compete for the same
    // machine.
    const [few, many] = [
      await measureTable(training, 'Short table'),
      await measureTable(training, 'Long table'),
    ];
    // Both sides are raised to the felt minimum before they are compared. With 90 ms beside 20 ms
    // both count as 100, which is within twice; 250 ms beside 20 ms counts as 250 to 100, which is
    // not.
    return {
      title: 'Training in a workspace with 3,000 tests and 3,300 flows',
      beside: 'the same while it was new',
      aim: 'within twice of a new one',
      figures: [
        ['New test, until its first steps are there', grown.starts, small.starts] as const,
        ['Save, until the list shows the test', grown.saves, small.saves] as const,
        ['Save of a test with 3,000 steps, and with 100', long, short] as const,
        ['Data table of 10,000 rows and of 3, until a row is proposed', many.tables, few.tables] as const,
        ['The same, until its rows are listed', many.lists, few.lists] as const,
        ['The same, until a typed letter has chosen among them', many.letters, few.letters] as const,
      ].map(([name, taken, beside]) => ({
        name,
        ms: Math.max(best(taken), feltMs),
        besideMs: Math.max(best(beside), feltMs),
        atMost: { times: 2 },
      })),
    };
  } finally {
    await training.end();
  }
};

async function logInToList({ person, view }: Training): Promise<void> {
  const { currentAccessToken } = await import('../shell/http/access-token.ts');
  const accessToken = await currentAccessToken();
  const logIn = { action: TrainerMessageToUiAction.AUTHENTICATE_WEB_APP, accessToken };
  // A message posted before the page has drawn its login could find nobody listening.
  await person.until(`Boolean(document.querySelector('.log-in'))`, view());
  await view().run(`window.postMessage(${JSON.stringify(logIn)}, location.origin)`);
}

/**
 * Each round has a name of its own, such as "New 0" and "New 1", so a test saved earlier can't end
 * the wait for this one.
 */
async function measure(training: Training, name: string) {
  const { person, Person, sessions, addresses, view } = training;
  const starts: number[] = [];
  const saves: number[] = [];
  for (let round = 0; round < rounds; round++) {
    const testName = `${name} ${round}`;
    const started = now();
    await training.begin(`${addresses.sampleShop}/`, { testName });
    const window = sessions.getTrainingWindow()!;
    await person.until(`Boolean(document.querySelector('[aria-label="Actions for step 1"]'))`, window.page);
    starts.push(now() - started);

    // Includes the click itself and ends when the list, not the training window, shows the name.
    // Closing the session is left out of the time.
    const saved = now();
    await new Person(window).click('//button[.="Save"]', window.page);
    const names = `[...document.querySelectorAll('.row b')].map(({ textContent }) => textContent)`;
    await person.until(`${names}.includes('${testName}')`, view());
    saves.push(now() - saved);
    await sessions.closeSession();
  }
  return { starts, saves };
}

/** After one more step each time. */
async function measureSaves(
  { person, Person, sessions, addresses, store, steps, ...training }: Training,
  lengths: number[],
) {
  await training.begin(`${addresses.sampleShop}/`, { testName: 'Long' });
  const window = sessions.getTrainingWindow()!;
  const times: number[][] = [];
  // One test grows through all lengths and never shrinks, so they have to be given in ascending
  // order.
  for (const length of lengths) {
    const taken: number[] = [];
    // Copies the last step until the length is reached, which needs at least one step to begin
    // with.
    while (steps().length < length) store.dispatch(duplicateFlowItem([steps().length - 1]));
    for (let round = 0; round < rounds; round++) {
      // Gives each round something to save, so for a length of 100 the saves are of 101, 102 and
      // 103 steps. The wait below keeps the drawing of the new step out of the measured time.
      store.dispatch(duplicateFlowItem([steps().length - 1]));
      await person.until(
        `Boolean(document.querySelector('[aria-label="Actions for step ${steps().length}"]'))`,
        window.page,
      );
      const started = now();
      await new Person(window).click('//button[.="Save"]', window.page);
      await person.until(`document.body.innerText.includes('All changes saved')`, window.page);
      taken.push(now() - started);
    }
    times.push(taken);
  }
  await sessions.closeSession();
  return times;
}

/** In the settings of a session: which row of the table gives the test its values. */
async function measureTable({ sessions, addresses, desktop, Person, ...training }: Training, table: string) {
  const { openSecondaryWindowFor } = await import('../shell/windows/secondary-windows.ts');
  const taken = { tables: [] as number[], lists: [] as number[], letters: [] as number[] };
  // Finds an input by the visible text of its label, through the id that the label refers to.
  const field = (label: string) => `//input[@id=//label[normalize-space()="${label}"]/@for]`;
  const rows = `document.querySelectorAll('[role=option]').length`;
  // Adds a time only once the action has succeeded; a failing one breaks off the benchmark.
  const wait = async (times: number[], act: () => Promise<unknown>) => {
    const started = now();
    await act();
    times.push(now() - started);
  };
  await training.begin(`${addresses.sampleShop}/`, { testName: table });
  for (let round = 0; round < rounds; round++) {
    // Opening hands back no window here, so the new one is found as the one that was not there
    // before.
    const before = new Set(desktop.allWindows());
    openSecondaryWindowFor(OpenSecondaryWindowMessageEnum.OPEN_VARIABLES_VIEW_MESSAGE);
    const window = desktop.allWindows().find(one => !before.has(one))!;
    const person = new Person(window);
    await person.click('//button[.="Session settings"]', window.page);
    await person.click('//*[text()="Take values from a data table"]', window.page);
    await person.click(field('Data table'), window.page);
    await person.type(table);
    // The name is typed already, so the time runs from Enter until some input holds a value that
    // begins with "Row".
    await wait(taken.tables, async () => {
      await person.press('Enter');
      await person.until(
        `[...document.querySelectorAll('input')].some(({ value }) => /^Row/.test(value))`,
        window.page,
      );
    });
    await wait(taken.lists, async () => {
      await person.click(field('Row'), window.page);
      // The short table has 3 rows, so more than 2 is a mark that both tables can reach.
      await person.until(`${rows} > 2`, window.page);
    });
    // Selects what the field holds, so that the typed digit replaces it instead of being added.
    await person.press('Control+a');
    // As long as the first entry is still "Row 0", the list has not been filtered. Asking for at
    // least one entry first keeps the script from reading the text of nothing.
    await wait(taken.letters, async () => {
      await person.type('2');
      await person.until(
        `${rows} > 0 && !document.querySelector('[role=option]').textContent.includes('Row 0')`,
        window.page,
      );
    });
    window.destroy();
  }
  await sessions.closeSession();
  return taken;
}

export default bench;
