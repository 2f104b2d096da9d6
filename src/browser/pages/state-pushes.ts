import type { Frame } from '../../execution/contract.ts';
import {
  type ReducerUpdateMessage,
  type ReducerUpdateMessageType,
  TRAINER_REDUCER_UPDATE_EVENT,
} from '../../trainer/store/apis/reducer-updates.ts';
import { CoreTrainerApis } from '../../trainer/store/apis/standalone-app-apis.ts';
import { getCurrentBrowser } from '../control/test-browser.ts';
import { worldOf } from '../frames/content-script.ts';
import { razarevoTrainingContext } from './current-context.ts';

/** What a frame has not heard yet, each piece of the state as it is now. Some do not answer for a long time. */
type Unheard = Map<ReducerUpdateMessageType, ReducerUpdateMessage>;

const unheard = new WeakMap<Frame, Unheard>();
let carriesPushes = false;

/** Each change of the state that pages mirror reaches every frame's trainer event channel. */
export function carryStatePushes(): void {
  if (carriesPushes) return;
  carriesPushes = true;
  CoreTrainerApis.trainerEventChannel.addEventListener(
    TRAINER_REDUCER_UPDATE_EVENT,
    (body: ReducerUpdateMessage['body']) => {
      pushToFrames({ messageType: TRAINER_REDUCER_UPDATE_EVENT, body }).catch(error =>
        console.debug('The pages of the test browser could not be told of a change', error),
      );
    },
  );
}

async function pushToFrames(message: ReducerUpdateMessage): Promise<void> {
  const browser = getCurrentBrowser();
  if (!browser?.isConnected()) return;
  for (const page of await browser.pages()) for (const frame of page.frames()) push(frame, message);
}

/** One change after the other: a frame that loads a page hears of them late, and has to believe the last one. */
function push(frame: Frame, message: ReducerUpdateMessage): void {
  const waiting = unheard.get(frame);
  const { updateType } = message.body;
  waiting?.delete(updateType);
  if (waiting) waiting.set(updateType, message);
  else void tell(frame, new Map([[updateType, message]]));
}

async function tell(frame: Frame, waiting: Unheard): Promise<void> {
  unheard.set(frame, waiting);
  // Changes that come meanwhile have their turn, too.
  for (const [updateType, message] of waiting) {
    waiting.delete(updateType);
    await tellOf(frame, message);
  }
  unheard.delete(frame);
}

async function tellOf(frame: Frame, message: ReducerUpdateMessage): Promise<void> {
  try {
    const { runTrainerInApplicationContext } = razarevoTrainingContext().frameContextTracker;
    const world = await worldOf(frame, runTrainerInApplicationContext);
    await world.evaluate(
      (_engine, given) => window.__vorn?.CoreTrainerApis.trainerEventChannel.emitEvent(given),
      message,
    );
  } catch {
    // A frame that is just changing its document asks how things stand when it starts.
  }
}
