import type { StepExecutionResult } from '../document/types.ts';
import { saveCollectionAsFile, selectCollection } from './collection-files.ts';
import {
  type ApiTestEditorScriptConfig,
  type ApiTestEditorWindow,
  type BodyPiece,
  ApiTestEditorChannel as Channel,
  type FinishedStep,
  type RunEnd,
  type SentStep,
} from './contract.ts';
import { inBundles } from './in-bundles.ts';

/** Many steps run within one blink; the page is drawn once for all of them. */
const blinkMs = 60;

/** In the editor's page, once: `channelId` is the query parameter "channel" of its address. */
export function openEditorWindow(channelId: string): ApiTestEditorWindow {
  const { desktopApi } = window;
  const config: ApiTestEditorScriptConfig = JSON.parse(
    desktopApi.sendSync(Channel.GET_SCRIPT_CONFIG + channelId),
  );
  const closeListeners = new Set<() => void>();
  desktopApi.on(Channel.REQUEST_CLOSE + channelId, () => {
    for (const listener of closeListeners) listener();
  });
  const bodies = new Map<string, Uint8Array[]>();
  desktopApi.on(Channel.BODY_PIECE + channelId, ({ step, base64 }: BodyPiece) => {
    bodies.set(step, [...(bodies.get(step) ?? []), decode(base64)]);
  });
  let onStep: (finished: FinishedStep) => void = () => {};
  desktopApi.on(Channel.STEP_FINISHED + channelId, (sent: SentStep) => {
    const body = bodies.get(sent.step) ?? [];
    bodies.delete(sent.step);
    onStep(finishedStep(sent, body));
  });

  const editorWindow: ApiTestEditorWindow = {
    config,
    onCloseRequested: listener => void closeListeners.add(listener),
    afterSave: (...saved) => desktopApi.invoke(Channel.REFRESH_MAIN_UI + channelId, ...saved),
    async handleClose(...saved) {
      const [test, ...more] = saved;
      const told = test ? editorWindow.afterSave(test, ...(more as [string])) : undefined;
      await told?.catch(error => console.error('The web application was not told of the saved test', error));
      desktopApi.send(Channel.CLOSE_WINDOW + channelId);
    },
    handleCancelClose: () => desktopApi.send(Channel.CANCEL_CLOSE_WINDOW + channelId),
    onTestPropertiesChange: properties =>
      desktopApi.invoke(Channel.TEST_PROPERTIES_CHANGED + channelId, properties),
    keepUnsaved: unsaved => desktopApi.send(Channel.KEEP_UNSAVED + channelId, unsaved),
    keepSave: save => desktopApi.invoke(Channel.KEEP_SAVE + channelId, save),
    async runApiTest(request, listener) {
      const steps = new Map<string, StepExecutionResult>();
      const tell = inBundles<FinishedStep>(blinkMs, finished => listener?.(finished));
      onStep = finished => {
        steps.set(finished.step, finished.result);
        tell.add(finished);
      };
      const end: RunEnd = await desktopApi.invoke(Channel.RUN + channelId, request);
      tell.flush();
      return { ...end, steps };
    },
    stopApiTest: () => desktopApi.send(Channel.STOP_RUN + channelId),
    importPostmanCollection: selectCollection,
    exportPostmanCollection: saveCollectionAsFile,
  };
  return editorWindow;
}

/** One by one: everything else that takes a long text apart takes many times as long. */
function decode(base64: string): Uint8Array {
  const text = atob(base64);
  const bytes = new Uint8Array(text.length);
  for (let at = 0; at < text.length; at++) bytes[at] = text.charCodeAt(at);
  return bytes;
}

function finishedStep({ step, result }: SentStep, pieces: Uint8Array[]): FinishedStep {
  const { response, ...rest } = result;
  if (!response) return { step, result: rest };
  const data = new Uint8Array(pieces.reduce((length, piece) => length + piece.length, 0));
  let at = 0;
  for (const piece of pieces) {
    data.set(piece, at);
    at += piece.length;
  }
  return { step, result: { ...rest, response: { ...response, stream: { data } } } };
}
