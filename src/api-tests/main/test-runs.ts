import { messageOf } from '../../model/page/index.ts';
import { determinePathFromBuildDir } from '../../shell/config/build-folder.ts';
import { desktop } from '../../shell/desktop.ts';
import { getCurrentApiClient } from '../../shell/http/service-client.ts';
import { getProxyForTestBrowser } from '../../shell/http/test-browser-proxy.ts';
import { withoutSecrets } from '../../shell/logging/secrets.ts';
import { fetchIntoUploadCache } from '../../shell/main/upload-cache.ts';
import { getConfiguredProxySslVerify } from '../../shell/settings/secret-settings.ts';
import { translate } from '../../shell/texts/translate.ts';
import type { ApiResponse, StepExecutionResult } from '../document/types.ts';
import {
  ApiTestEditorChannel as Channel,
  type RunEnd,
  type RunRequest,
  type SentStep,
  stepExecutionKey,
} from '../editor-window/contract.ts';
import type { RunProxy } from '../running/contract.ts';
import { planFlows, type RunSupplies } from '../running/run-plan.ts';
import { Runner } from '../running/runner.ts';

/** The runs of one editor window. */
export function openRunner(send: (channel: Channel, message: unknown) => void) {
  const runner = new Runner({
    script: determinePathFromBuildDir('api-test-runner/main.js'),
    readable: ['../node_modules', '../package.json'].map(determinePathFromBuildDir),
    openPlace: program => desktop().openClosedWorker(program),
  });
  const uploads = new Map<string, Promise<string>>();
  /** Whoever has logged in with one request is logged in for the next. */
  let cookies: unknown;
  return {
    /** The first run begins sooner. */
    prepare: () => runner.prepare(),
    async run(request: RunRequest): Promise<RunEnd> {
      try {
        const flows = await planFlows(request, suppliesOf(request, uploads));
        const isWhole = !request.at;
        const proxy = proxyOfTests();
        const plan = { flows, strictSSL: getConfiguredProxySslVerify(), ...(proxy && { proxy }) };
        const end = await runner.run({ ...plan, ...(!isWhole && { cookies }) }, (instance, id, result) => {
          const step = stepExecutionKey(instance, id);
          for (const base64 of piecesOf(result.response)) send(Channel.BODY_PIECE, { step, base64 });
          send(Channel.STEP_FINISHED, sentStep(step, result));
        });
        cookies = end.cookies;
        const { variables, wasStopped, lastWords } = end;
        if (lastWords !== undefined)
          console.error('A run of an API test ended by itself', withoutSecrets(lastWords));
        const error = lastWords === undefined ? end.error : { message: translate('error:apiTest.ended') };
        return { variables, ...(wasStopped && { wasStopped }), ...(error && { apiTestError: error }) };
      } catch (error) {
        return { variables: {}, apiTestError: { message: withoutSecrets(messageOf(error)) } };
      }
    },
    stop: () => runner.stop(),
    close: () => runner.close(),
  };
}

function suppliesOf({ branchName }: RunRequest, uploads: Map<string, Promise<string>>): RunSupplies {
  const { api } = getCurrentApiClient();
  return {
    findSnippet: id => api.snippets.getSnippet(id, branchName),
    fetchUpload(file) {
      const known = uploads.get(file.id) ?? fetchUpload(file);
      uploads.set(file.id, known);
      // Another run tries again.
      known.catch(() => uploads.delete(file.id));
      return known;
    },
  };
}

async function fetchUpload(file: { id: string; name: string }): Promise<string> {
  const { redirectUrl } = await getCurrentApiClient().api.fileUploads.signedFileUploadUrl(file.id);
  if (!redirectUrl) throw new Error(`The file "${file.name}" is not there any more.`);
  return fetchIntoUploadCache(redirectUrl, file);
}

/** Browsers reach these without a proxy. */
const thisMachine = ['localhost', '*.localhost', '127.0.0.1'].map(host => `http+https://${host}:*/*`);

/** Requests of tests go where the pages of tests go. */
function proxyOfTests(): RunProxy | undefined {
  const proxy = getProxyForTestBrowser();
  if (!proxy) return undefined;
  const { hostname, port, protocol } = new URL(proxy.url);
  const { username, password } = proxy;
  return {
    host: hostname,
    port: Number(port) || (protocol === 'https:' ? 443 : 80),
    bypass: thisMachine,
    ...(username !== undefined && { username, password: password ?? '' }),
  };
}

function sentStep(step: string, { response, ...result }: StepExecutionResult): SentStep {
  if (!response) return { step, result };
  const { stream: _, ...head } = response;
  return { step, result: { ...result, response: head } };
}

/** A multiple of 3, so that each piece is base64 text by itself. */
const pieceLength = 3 * 2 ** 16;

function* piecesOf(response: ApiResponse | undefined): Generator<string> {
  if (!response) return;
  const { buffer, byteOffset, byteLength } = response.stream.data;
  const body = Buffer.from(buffer, byteOffset, byteLength);
  for (let at = 0; at < byteLength; at += pieceLength) {
    yield body.toString('base64', at, at + pieceLength);
  }
}
