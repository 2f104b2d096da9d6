import { join } from 'node:path';
import { type Bench, best, now } from '../../test/bench.ts';
import { growWorkspace } from '../service/testing/grown-workspace.ts';
import { TrainerMessageToUiAction } from '../shell/channels/web-application.ts';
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
    return {
      title: 'Training in a workspace with 3,000 tests and 3,300 flows',
      beside: 'the same while it was new',
      aim: 'within twice of a new one',
      figures: [
        ['New test, until its first steps are there', 'starts'] as const,
        ['Save, until the list shows the test', 'saves'] as const,
      ].map(([name, key]) => ({
        name,
        ms: best(grown[key]),
        besideMs: best(small[key]),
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

export default bench;
