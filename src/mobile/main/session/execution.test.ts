/*
 * Plays one recorded tap twice through the mobile replay and looks at what the step in the store
 * has learned. A fake driver serves the page source from a variable that the test swaps between
 * the runs, while the executor and the parser are real. The first run sees a list with a new row
 * on top and must pass without learning; the second sees the list as recorded and must write the
 * name of the row into the step.
 */
import { expect, test, vi } from 'vitest';
import { attributesOf, contentOf } from '../../../execution/mobile/element-selector.ts';
import * as environment from '../../../execution/mobile/environment.ts';
import { parsePageSource } from '../../../execution/mobile/page-source.ts';
import { TapStep, type VornStepAdapter } from '../../../model/steps/script/index.ts';
import { startTrainerCore } from '../../../trainer/main/start.ts';
import { FlowActionTypes, INITIALIZE_TRAINING_SESSION } from '../../../trainer/store/action.ts';
import { getRecordedSteps, getTrainingSessionInitialState } from '../../../trainer/store/selectors.ts';
import { fakeTrainerPorts } from '../../../trainer/testing/fake-ports.ts';
import { runStepsOn, withDevice } from './execution.ts';

vi.mock('../../../shell/http/service-client.ts', () => ({ getCurrentApiClient: () => undefined }));
// Spreading the real module gives a plain object whose functions vi.spyOn can replace; the exports
// of an ES module can't be redefined.
vi.mock('../../../execution/mobile/environment.ts', async original => ({ ...(await original<object>()) }));
vi.mock('../../../browser/control/launch.ts', () => ({ settingsOfTestBrowsers: () => ({}) }));

/**
 * Rows start 10 apart and are 9 high, so the second one has the bounds [0,10][90,19]. Its text and
 * its button share them.
 */
const row = (name: string, at: number) => {
  const bounds = `bounds="[0,${at}][90,${at + 9}]"`;
  return `<a.Row ${bounds}><a.TextView text="${name}" ${bounds}/><a.Button text="Delete" ${bounds}/></a.Row>`;
};
const listOf = (...names: string[]) =>
  `<hierarchy><a.ListView bounds="[0,0][90,900]">${names.map((name, at) => row(name, at * 10)).join('')}</a.ListView></hierarchy>`;

test('a step of an earlier version learns its row where nothing has changed, and nowhere else', async () => {
  const store = startTrainerCore({ ports: fakeTrainerPorts({}) });
  const trainingSession = { ...getTrainingSessionInitialState(), type: 'mobile' };
  store.dispatch({ type: INITIALIZE_TRAINING_SESSION, trainingSessionState: { trainingSession } });
  let source = listOf('Ann', 'Bob');
  const driver = { getPageSource: async () => source, touch: async () => {}, during: () => driver };
  const app = { platformName: 'android' };
  const env = { getDriver: () => driver, getConfig: () => ({ app }) } as never;
  vi.spyOn(environment, 'getCurrentTestEnvAndDriver').mockReturnValue({ env, driver } as never);
  runStepsOn(env, {} as never);

  const elements = parsePageSource(source);
  // The last "Delete" is the one in Bob's row. Both buttons have the same text, so it takes the
  // row to tell them apart.
  const recorded = Object.values(elements).findLast(({ text }) => text === 'Delete')!;
  const around = elements[recorded.vornMetadata.parentId!]!;
  const ancestor = { ...attributesOf(around, 'android'), content: contentOf(around, elements) };
  const selector = { uuid: 'u', android: { ...attributesOf(recorded, 'android'), ancestor } };
  const find = { findType: 'find_one', findTarget: { selector } };
  const item = { stepName: TapStep.stepName, vornStep: { type: 'tap', find } };
  store.dispatch({ type: FlowActionTypes.RECORD_FLOW_ITEM, item, advanceCursorAfterInsert: false } as never);

  const known = () => {
    const [step] = getRecordedSteps(store.getState()) as VornStepAdapter[];
    return JSON.stringify(step!.vornStep.descriptor).includes('"called":["Bob"]');
  };
  // The browser port is empty: a step that went there instead of to the device would throw.
  const play = () => withDevice({} as never).runStep(getRecordedSteps(store.getState())[0]!, false);
  source = listOf('Eve', 'Ann', 'Bob');
  // The array is evaluated from left to right, so known reads the step after its run. Bob's row
  // has moved from 10 to 20, and the button at 10 is now Ann's.
  expect([await play(), known()]).toMatchObject([{ success: true }, false]);
  source = listOf('Ann', 'Bob');
  expect([await play(), known()]).toMatchObject([{ success: true, remark: {} }, true]);
});
