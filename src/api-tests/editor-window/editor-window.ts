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
  const bodies = new Map<string, Promise<ArrayBuffer>[]>();
  desktopApi.on(Channel.BODY_PIECE + channelId, ({ step, base64 }: BodyPiece) => {
    bodies.set(step, [...(bodies.get(step) ?? []), decode(base64)]);
  });
  let onStep: (sent: SentStep, body: Promise<ArrayBuffer>[]) => void = () => {};
  desktopApi.on(Channel.STEP_FINISHED + channelId, (sent: SentStep) => {
    const body = bodies.get(sent.step) ?? [];
    bodies.delete(sent.step);
    onStep(sent, body);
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
    async runApiTest(request, listener) {
      const steps = new Map<string, StepExecutionResult>();
      const arriving: Promise<void>[] = [];
      const tell = inBundles<FinishedStep>(blinkMs, finished => listener?.(finished));
      onStep = (sent, body) => {
        arriving.push(
          receive(sent, body).then(finished => {
            steps.set(finished.step, finished.result);
            tell.add(finished);
          }),
        );
      };
      const end: RunEnd = await desktopApi.invoke(Channel.RUN + channelId, request);
      await Promise.all(arriving);
      tell.flush();
      return { ...end, steps };
    },
    stopApiTest: () => desktopApi.send(Channel.STOP_RUN + channelId),
    importPostmanCollection: selectCollection,
    exportPostmanCollection: saveCollectionAsFile,
  };
  return editorWindow;
}

/** A longer piece is read beside the page's own work; for a shorter one that would be the greater work. */
const longestAtOnce = 2 ** 14;

const decode = async (base64: string): Promise<ArrayBuffer> =>
  base64.length <= longestAtOnce
    ? Uint8Array.from(atob(base64), sign => sign.charCodeAt(0)).buffer
    : (await fetch(`data:application/octet-stream;base64,${base64}`)).arrayBuffer();

async function receive({ step, result }: SentStep, pieces: Promise<ArrayBuffer>[]): Promise<FinishedStep> {
  const { response, ...rest } = result;
  if (!response) return { step, result: rest };
  const [whole, ...more] = await Promise.all(pieces);
  const data = new Uint8Array(
    more.length ? await new Blob([whole!, ...more]).arrayBuffer() : (whole ?? new ArrayBuffer(0)),
  );
  return { step, result: { ...rest, response: { ...response, stream: { data } } } };
}
