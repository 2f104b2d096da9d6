import { join } from 'node:path';
import { type Bench, best, now } from '../../test/bench.ts';
import { growWorkspace } from '../service/testing/grown-workspace.ts';
import { TrainerMessageToUiAction } from '../shell/channels/web-application.ts';
import { duplicateFlowItem } from '../trainer/store/slices/recording-state/actions.ts';
import { startTraining, type Training } from './testing/training.ts';

const rounds = 3;

/** What training waits for in a workspace of years. */
const bench: Bench = async () => {
  const training = await startTraining();
  try {
    await logInToList(training);
    const small = await measure(training, 'New');
    growWorkspace(join(training.folder, 'service'));
    const grown = await measure(training, 'Grown');
    const [short = [], long = []] = await measureSaves(training, [100, 3_000]);
    return {
      title: 'Training in a workspace with 3,000 tests and 3,300 flows',
      beside: 'the same while it was new',
      aim: 'within twice of a new one',
      figures: [
        ['New test, until its first steps are there', grown.starts, small.starts] as const,
        ['Save, until the list shows the test', grown.saves, small.saves] as const,
        ['Save of a test with 3,000 steps, and with 100', long, short] as const,
      ].map(([name, taken, beside]) => ({
        name,
        ms: best(taken),
        besideMs: best(beside),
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
  await person.until(`Boolean(document.querySelector('.log-in'))`, view());
  await view().run(`window.postMessage(${JSON.stringify(logIn)}, location.origin)`);
}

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
  for (const length of lengths) {
    const taken: number[] = [];
    while (steps().length < length) store.dispatch(duplicateFlowItem([steps().length - 1]));
    for (let round = 0; round < rounds; round++) {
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

export default bench;
