import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { servePages } from '../execution/testing/stage.ts';
import { addCreateVariableStep } from '../trainer/store/actions/variables.ts';
import { startTraining, type Training } from './testing/training.ts';
import { workshop } from './testing/workshop.ts';

let site: Awaited<ReturnType<typeof servePages>>;
let training: Training;
let page: Awaited<ReturnType<Training['begin']>>;
beforeAll(async () => {
  site = await servePages(workshop);
  training = await startTraining();
  page = await training.begin(`${site.url}/`);
});
afterAll(async () => {
  await training?.end();
  site?.close();
});

test('what is typed into a form is in no step yet: closing the trainer asks about it first', async () => {
  const trainer = await vi.waitUntil(() => training.sessions.getTrainingWindow());
  const person = new training.Person(trainer);
  const until = (script: string) => person.until(script, trainer.page);
  const isAsked = `document.body.innerText.includes('Keep editing')`;
  const question = () =>
    training.desktop.allWindows().find(({ title }) => title.includes('Close the trainer'));
  await until(`document.body.innerText.includes('Visit')`);
  training.store.dispatch(addCreateVariableStep());
  await until(`document.activeElement.matches('input')`);
  await person.type('order');
  await person.closeWindow();
  await until(isAsked);
  await person.click('//button[contains(., "Keep editing")]', trainer.page);
  await until(`!(${isAsked})`);
  await person.closeWindow();
  await until(isAsked);
  expect(question()).toBeUndefined();
  await person.click('//button[contains(., "Discard")]', trainer.page);
  await vi.waitUntil(question);
  expect(trainer.isDestroyed()).toBe(false);

  const steps = training.sentences();
  const press = () => page.click('button');
  await press();
  const said = () => training.state().replay.replayResponse;
  await vi.waitFor(() =>
    expect(said()).toMatchObject({ level: 'warning', message: /has a question for you/ }),
  );
  expect(training.sentences()).toEqual(steps);
  question()!.close();
  await vi.waitUntil(() => !question());
  await press();
  await vi.waitFor(() => expect(training.sentences()).toHaveLength(steps.length + 1));
});
