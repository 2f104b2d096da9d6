import { Provider } from 'react-redux';
import { vi } from 'vitest';
import { setErrorReporter } from '../../src/model/page/index.ts';
import type { Flow } from '../../src/model/steps/index.ts';
import { setTrainerPorts, type TestBrowserPort } from '../../src/trainer/host/ports.ts';
import { customVornForwardToRenderer } from '../../src/trainer/main/forward.ts';
import { carryOutRequests, showRequestedRoute } from '../../src/trainer/main/middleware.ts';
import { replayActionMain } from '../../src/trainer/main/sync.ts';
import { placeFlowItem } from '../../src/trainer/recording/record-flow-item.ts';
import { insertFlow, placeFlow } from '../../src/trainer/recording/reusable-flows.ts';
import { askForOtherTests } from '../../src/trainer/recording/shared-steps.ts';
import { answerReplayRequests } from '../../src/trainer/replay/requests.ts';
import { answerRecordingToggles } from '../../src/trainer/session/active-training.ts';
import { answerConfigurationRequests } from '../../src/trainer/session/session-configuration.ts';
import { INITIALIZE_TRAINING_SESSION } from '../../src/trainer/store/action.ts';
import { toAssertionItem } from '../../src/trainer/store/actions/assertions.ts';
import { recordRequestStep } from '../../src/trainer/store/actions/http-steps.ts';
import { cancelJavascriptStep, saveJavascriptStep } from '../../src/trainer/store/actions/snippets.ts';
import { saveCreateVariableStep } from '../../src/trainer/store/actions/variables.ts';
import { answer } from '../../src/trainer/store/background-requests.ts';
import { createTrainerStore } from '../../src/trainer/store/create-store.ts';
import { createMirror } from '../../src/trainer/store/mirror.ts';
import { getRootPath, trainerNavigation } from '../../src/trainer/store/navigation.ts';
import * as asked from '../../src/trainer/store/requests/recording.ts';
import { loadJourney } from '../../src/trainer/store/slices/recording-state/actions.ts';
import {
  setSelectionTarget,
  setSelectionTargetBackground,
} from '../../src/trainer/store/slices/selections.ts';
import {
  getTrainingSessionInitialState,
  type TrainingSession,
} from '../../src/trainer/store/slices/training.ts';
import { allSlices } from '../../src/trainer/store/slices.ts';
import { bindStore, type TrainerStore } from '../../src/trainer/store/store.ts';
import { NAVIGATION_REQUEST_MESSAGE } from '../../src/trainer/store/sync-channels.ts';
import { fakeTrainerPorts } from '../../src/trainer/testing/fake-ports.ts';
import { Main } from '../../src/ui/shell/main-routes.tsx';
import { runEffects } from './effects.ts';
import { show } from './show.tsx';

/** Of the main process only what the trainer window relies on: the rest does not run inside a page. */
function createMainStore(): TrainerStore {
  answer(asked.recordFlowItem, ({ item, index }) => placeFlowItem(item, index));
  answer(asked.recordFlow, insertFlow);
  answer(asked.updateFlow, placeFlow);
  answer(
    asked.recordSelection,
    ({ target, index, selectionParameters }) =>
      dispatch =>
        dispatch(placeFlowItem(toAssertionItem(target, selectionParameters!.assertion!), index)),
  );
  answer(
    setSelectionTargetBackground,
    ({ target }) =>
      dispatch =>
        dispatch(setSelectionTarget(target)),
  );
  answer(saveCreateVariableStep, ({ index, ...fields }) => dispatch => {
    dispatch(placeFlowItem({ listener: 'set-variable', ...fields }, index));
    dispatch(trainerNavigation(getRootPath()));
  });
  answer(recordRequestStep, ({ flowStepIndex, isInserting, ...fields }) =>
    placeFlowItem({ listener: 'send-http-request', ...fields }, isInserting ? undefined : flowStepIndex),
  );
  answer(saveJavascriptStep, ({ snippet, parameterOverrides, index }) => dispatch => {
    const item = { listener: 'evaluate-js-snippet', snippet, parameterOverrides };
    dispatch(placeFlowItem(item, index));
    dispatch(cancelJavascriptStep());
  });
  answerConfigurationRequests();
  answerRecordingToggles();
  answerReplayRequests();
  return createTrainerStore([
    askForOtherTests,
    showRequestedRoute,
    carryOutRequests,
    customVornForwardToRenderer,
  ]);
}

interface TrainerOptions {
  /** Lines of script, or whole flows. */
  test?: readonly (Flow | readonly string[])[];
  session?: Partial<TrainingSession>;
  language?: string;
  runStep?: TestBrowserPort['runStep'];
  /** Resources of the service, as far as the test asks for them. */
  service?: object;
}

/**
 * The trainer window of a session as the application shows it: the main store and the window's mirror in one page,
 * with everything between them but the test browser and the service.
 */
export async function openTrainer(options: TrainerOptions = {}) {
  const { test = [], session = {}, language, runStep, service } = options;
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  setErrorReporter({ critical: vi.fn(), error: vi.fn(), warning: vi.fn(), info: vi.fn() });
  const sent = vi.fn();
  const heard = new Map<string, (payload: unknown) => void>();
  const ports = fakeTrainerPorts({
    trainerWindow: {
      send: (channel: string, payload: unknown) => {
        heard.get(channel)?.(payload);
        return true;
      },
      uiLoaded: () => {},
      closeSession: async () => {},
    } as never,
    testBrowser: {
      runStep: runStep ?? (async () => ({ level: 'success' })),
      finishSteps: async () => undefined,
      setShortCircuitingOfStepExecution: () => {},
      shortCircuitStepRetries: () => {},
      shortCircuitActiveStepsToPauseFaster: async () => {},
    } as never,
  });
  // A flow is inserted as the service has it.
  const getFlow = async (id: string) => main.getState().flows.flowsByInvariantId[id];
  ports.service = { api: async () => ({ flows: { getFlow }, ...service }) } as never;
  setTrainerPorts(ports);
  const main = createMainStore();
  bindStore(main);
  replayActionMain(main);
  startSession(main, test, session);

  const bridge = ports.store.openWindow();
  window.desktopApi = {
    ...bridge,
    initialAppLanguage: 'en',
    sendSync: (channel: string, ...rest: unknown[]) => (bridge.sendSync as any)(channel, ...rest) || '{}',
    send: (channel: string, ...rest: unknown[]) => {
      sent(channel, ...rest);
      (bridge.send as any)(channel, ...rest);
    },
    on: (channel: string, listener: (...payload: any[]) => void) => {
      heard.set(channel, listener);
      bridge.on(channel, listener);
    },
  };
  const mirror = createMirror(window.desktopApi, allSlices);
  const place = await show(
    <div style={{ width: 400, height: 720 }}>
      <Provider store={mirror as never}>
        <Main />
      </Provider>
    </div>,
    language,
  );
  await vi.waitUntil(() => heard.has(NAVIGATION_REQUEST_MESSAGE));
  main.dispatch(trainerNavigation(getRootPath()));
  // The first time, the screen's code has to be loaded.
  await vi.waitUntil(() => place.querySelector('.trainer-body #trainer-input-container'), {
    timeout: 50_000,
  });
  /** What the main process tells the window. */
  const tell = (channel: string, payload: unknown) => {
    runEffects();
    heard.get(channel)?.(payload);
  };
  return { main, mirror, place, sent, tell };
}

const isScript = (flow: Flow | readonly string[]): flow is readonly string[] => Array.isArray(flow);

function startSession(
  main: TrainerStore,
  test: NonNullable<TrainerOptions['test']>,
  fields: Partial<TrainingSession>,
): void {
  const session = { ...getTrainingSessionInitialState(), ...fields };
  session.journey = {
    source_control_tags: { master: 1 },
    ...session.journey,
    journeyFlows: test.map(flow =>
      isScript(flow) ? { flow_type: 'zerezuzezo', script: flow.join('\n') } : flow,
    ),
  };
  main.dispatch({
    type: INITIALIZE_TRAINING_SESSION,
    trainingSessionState: { trainingSession: session, journeyName: 'Test' },
  });
  main.dispatch(loadJourney(session));
}

/** Steps that are nothing but a name. */
export const named = (...names: string[]): string[] => names.map(name => `echo("${name}")`);

/** A reusable flow of such steps. */
export const namedFlow = (name: string, ...names: string[]): Flow => ({
  flow_type: 'zerezuzezo',
  invariant_id: name,
  description: name,
  reusable: true,
  script: named(...names).join('\n'),
});

/** The names in the list: "F( a b )" is an open flow, "|" is the cursor. */
export function readList(place: HTMLElement): string {
  const rows = [...place.querySelectorAll('li')].map(row => {
    const sentence = row.querySelector('[aria-expanded]');
    const isOpenFlow = sentence?.ariaExpanded === 'true' && row.querySelector('b');
    const name = sentence?.textContent?.match(/“(.*)”/)?.[1] ?? sentence?.textContent ?? ')';
    const cursor = row.querySelector('[data-testid=cursor]');
    const isBelow = cursor && cursor === cursor.parentElement!.lastElementChild;
    return [cursor && !isBelow ? '| ' : '', name, isOpenFlow ? '(' : '', isBelow ? ' |' : ''].join('');
  });
  return rows.join(' ');
}
