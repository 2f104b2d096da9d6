import { expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click, press } from '../../../../test/page/person.ts';
import { openTrainer } from '../../../../test/page/trainer-window.tsx';
import { getLastStepForIndex, isStepWithReusableFlow, type TrainerStep } from '../../../model/steps/index.ts';
import { isVornStepAdapter } from '../../../model/steps/script/index.ts';
import type { StoreAction } from '../../../trainer/store/action.ts';
import { editStep } from '../../../trainer/store/actions/edit-step.ts';
import { getFlowSteps } from '../../../trainer/store/selectors.ts';
import type { Route } from '../../shell/route.ts';
import { i18n } from '../../shell/texts/i18n.ts';
import { formSamples, fullAccount } from './form-samples.ts';

const samples = (kind: 'edited' | 'created') =>
  Object.entries(formSamples).flatMap(([form, { [kind]: all = {} }]) =>
    Object.entries(all).map(([title, sample]) => ({ name: `${form}: ${title}`, sample })),
  );

function asSaved(step: TrainerStep) {
  if (isStepWithReusableFlow(step)) return [step.flow, step.flowConfiguration];
  if (!isVornStepAdapter(step)) return step.generateZerezuzezo();
  return { disabled: false, ...step.vornStep.toStepDescriptor() };
}

/** A form is there once it can be left. */
const isOpen = (place: HTMLElement) =>
  vi.waitFor(() => {
    expect(place.querySelector('#trainer-input-container')).toBeNull();
    expect(place.querySelector('main button')).not.toBeNull();
  });

/** What these open has tests of its own beside it. */
const others = ['database-query', 'find', 'http-request', 'note'];

test('every form has samples', () => {
  const routes = import.meta.glob<Route | Route[]>('../*/*.route.ts', { eager: true, import: 'default' });
  const foldersOf = (paths: string[]) => new Set(paths.map(path => path.split('/').at(-2)!));
  const withForm = Object.keys(routes).filter(path => Array.isArray(routes[path]));
  const withSamples = foldersOf(Object.keys(import.meta.glob('../*/*.samples.ts')));
  const without = [...foldersOf(withForm)].filter(folder => !withSamples.has(folder));
  expect(without.sort()).toEqual(others);
});

const namesInCatalogue = () =>
  Object.entries(i18n.getResourceBundle('ja', 'trainer') as Record<string, string>)
    .filter(([key]) => key.startsWith('trainer.add.') && !key.includes('.description'))
    .map(([, name]) => name);

const question = () => document.querySelector('[role=dialog]');

test.each(samples('edited'))('$name comes out of its form as it went in', async ({ sample }) => {
  const variable = 'generate_random_string("INV-{{number:4}}").as("invoice")';
  const test = typeof sample === 'object' ? [[variable], sample] : [[variable, sample as string]];
  const { main, mirror, place } = await openTrainer({ test });
  main.dispatch(fullAccount);
  const step = () => getLastStepForIndex(getFlowSteps(main.getState()), [1])!;
  const before = step();
  const open = async () => {
    mirror.dispatch(editStep([1], getLastStepForIndex(getFlowSteps(mirror.getState()), [1])!));
    await isOpen(place);
  };
  await open();
  expect(await faults()).toEqual([]);
  // Nobody has changed anything, so nobody is asked.
  await press('Escape');
  await vi.waitFor(() =>
    expect(place.querySelector('#trainer-input-container') ?? question()).not.toBeNull(),
  );
  expect(question()).toBeNull();
  await open();
  const save = place.querySelector<HTMLButtonElement>('main [type=submit]')!;
  // Some forms save nothing as long as nothing has changed.
  if (save.disabled) return;
  await click(save);
  await vi.waitFor(() => expect(place.querySelector('#trainer-input-container')).not.toBeNull());
  await vi.waitFor(() => expect(step()).not.toBe(before));
  expect(asSaved(step())).toEqual(asSaved(before));
  expect(getFlowSteps(main.getState()).steps).toHaveLength(2);
});

test.each(samples('created'))('$name can be used by everybody', async ({ sample }) => {
  const { mirror, place } = await openTrainer({ language: 'ja' });
  for (const action of (sample as () => StoreAction[])()) mirror.dispatch(action);
  await isOpen(place);
  expect(await faults()).toEqual([]);
  // One thing has one name: that under which it was chosen.
  const title = place.querySelector('header h2')?.firstChild?.textContent;
  if (title) expect(namesInCatalogue()).toContain(title);
  const save = place.querySelector<HTMLButtonElement>('main [type=submit]');
  if (save && !save.disabled) await click(save);
  await press('Escape');
  await new Promise(requestAnimationFrame);
  expect(question()).toBeNull();
});
