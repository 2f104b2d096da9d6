import { ownMember, type Phrase, RollbarUtil, safeName, say } from '../../model/page/index.ts';
import type { ContentMessageHandler } from '../host/content-messages.ts';
import { trainingContext } from '../host/training-context.ts';
import { Interface } from '../replay/debugger.ts';
import type { Thunk } from '../store/action.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { type ReplayResponse, told } from '../store/replay-response.ts';
import { setReplayResponse } from '../store/slices/replay.ts';
import { receiveUploadFileChromeDownloadId } from '../store/slices/uploads.ts';
import { dispatch } from '../store/store.ts';

const failure = (said: Phrase): ReplayResponse => ({ level: 'error', ...told(said) });

function fail(report: string, said: Phrase): never {
  RollbarUtil.error(report + JSON.stringify(CoreTrainerApis.runtime.lastError));
  throw failure(said);
}

/** For hosts whose browser fetches the file itself. */
export const extensionNativeDownloadFile =
  (url: string, { id, name }: { id: string; name: string }): Thunk<Promise<void>> =>
  async dispatchAction => {
    const filename = `vorn_uploads/${safeName(id)}/${safeName(name)}`;
    const options = { conflictAction: 'overwrite', url, filename };
    const downloadId = await new Promise<number | undefined>(resolve =>
      CoreTrainerApis.downloads.download(options, resolve),
    );
    if (downloadId === undefined) {
      fail('Failed to download file from GCS for replaying upload: ', say`Failed to replay upload step`);
    }
    dispatchAction(receiveUploadFileChromeDownloadId(id, downloadId));
  };

interface FileInputRequest {
  /** Of the input among all file inputs of the page. */
  target_index: number;
  file_ids: string[];
}

const UPLOAD_FAILED = say`Failed to upload file`;
const currentTab = () => new Interface(trainingContext.getCurrentTab());

/** In the order of the document. */
async function findFileInputNodesOnPage(root: { nodeId: number }): Promise<number[]> {
  const selector = 'input[type="file"]';
  const found = await currentTab().sendCommand<{ nodeIds: number[] }>(root.nodeId, 'DOM.querySelectorAll', {
    selector,
  });
  return (
    found?.nodeIds ?? fail('Chrome debugger failed to query document for input elements: ', UPLOAD_FAILED)
  );
}

const fetchAbsoluteLocalPaths = (downloadIds: (string | number | undefined)[]): Promise<string[]> =>
  Promise.all(
    downloadIds.map(async id => {
      const found = await new Promise<{ filename: string }[] | undefined>(resolve =>
        id === undefined ? resolve(undefined) : CoreTrainerApis.downloads.search({ id }, resolve),
      );
      return found?.[0]?.filename ?? fail('Failed to fetch local file for upload replay: ', UPLOAD_FAILED);
    }),
  );

const setFileInputFiles =
  (nodes: number[], { target_index, file_ids }: FileInputRequest): Thunk<Promise<void>> =>
  async (_, getState) => {
    const known = getState().uploads.files;
    const files = await fetchAbsoluteLocalPaths(file_ids.map(id => ownMember(known, id)));
    const set = await currentTab().sendCommand(nodes[target_index], 'DOM.setFileInputFiles', { files });
    if (!set) fail('Chrome debugger failed to set file input value: ', UPLOAD_FAILED);
  };

/** Puts the local copies of uploads into a file input. What fails becomes the replay response. */
const replayFileUpload =
  (request: FileInputRequest): Thunk<Promise<void>> =>
  async dispatchAction => {
    try {
      const document = await currentTab().sendCommand<{ root: { nodeId: number } }>(
        undefined,
        'DOM.getDocument',
      );
      const root =
        document?.root ?? fail('Chrome debugger failed to get document root node: ', UPLOAD_FAILED);
      await dispatchAction(setFileInputFiles(await findFileInputNodesOnPage(root), request));
    } catch (error) {
      const isResponse = (error as ReplayResponse)?.level === 'error';
      if (!isResponse) RollbarUtil.error(`Error occurred while replaying upload: ${JSON.stringify(error)}`);
      dispatchAction(setReplayResponse(isResponse ? (error as ReplayResponse) : failure(UPLOAD_FAILED)));
    }
  };

/** The same for a page that waits for the end. */
export const handleSetFiles: ContentMessageHandler = (request: FileInputRequest, _, sendResponse) => {
  void dispatch(replayFileUpload(request)).then(() => sendResponse({ state: 'sent' }));
  return true;
};
