import { buffer } from 'node:stream/consumers';
import { allPages, uploadFileInChunks, type VornApiWrapper } from '../../api/client/index.ts';
import type { FileUpload } from '../../api/models/index.ts';
import { messageOf, RollbarUtil } from '../../model/page/index.ts';
import type { Flow, ItemWith } from '../../model/steps/index.ts';
import { importFlowSteps, SetFilesStep } from '../../model/steps/script/index.ts';
import { currentAuthorization } from '../../shell/http/access-token.ts';
import { fetchAddress } from '../../shell/http/fetch-address.ts';
import { trainerPorts } from '../host/ports.ts';
import { fetchList } from '../host/service-data.ts';
import { type StoreAction, segmentEventPayload, type Thunk } from '../store/action.ts';
import { validateFileUploadSize } from '../store/actions/set-files.ts';
import type { ReplayResponse } from '../store/replay-response.ts';
import {
  receiveFileUploadsInWorkspace,
  receiveUploadFileChromeDownloadId,
  requestFileUploadsInWorkspace,
} from '../store/slices/uploads.ts';
import { getUploadFileByUrl } from './upload-by-url.ts';

export const fetchFileUploadsInWorkspace =
  (workspaceId: string): Thunk<Promise<void>> =>
  async dispatch => {
    dispatch(requestFileUploadsInWorkspace(workspaceId));
    const query = (api: VornApiWrapper) =>
      allPages(
        cursor => api.fileUploads.queryFileUploads(workspaceId, undefined, undefined, cursor),
        page => page.fileUploads,
      );
    await dispatch(
      fetchList('files', {
        query,
        receive: uploads => dispatch(receiveFileUploadsInWorkspace(workspaceId, uploads)),
        again: () => fetchFileUploadsInWorkspace(workspaceId),
      }),
    );
  };

/** Files of the steps that set file inputs come to this machine before the steps run. */
export const fetchUploadFilesForReplay =
  (flows: Flow[]): Thunk<Promise<void>> =>
  async dispatch => {
    const once = new Map(flows.flatMap(filesOfSteps).map(file => [file.id, file]));
    await Promise.all([...once.values()].map(file => dispatch(fetchUploadFile(file as FileUpload))));
  };

function filesOfSteps(flow: Flow) {
  try {
    return importFlowSteps(flow).flatMap(step => (step instanceof SetFilesStep ? step.files : []));
  } catch (error) {
    RollbarUtil.warning(`The uploads of a flow are not known: ${messageOf(error)}`, { id: flow.id });
    return [];
  }
}

/** A step whose file is not here yet fetches it when it runs. */
export const fetchUploadFile =
  ({ id, name }: Pick<FileUpload, 'id' | 'name'>): Thunk<Promise<void>> =>
  async dispatch => {
    if (!id || !name) return;
    try {
      const api = await trainerPorts().service.api();
      const { redirectUrl } = await api.fileUploads.signedFileUploadUrl(id);
      if (!redirectUrl) throw new Error('The service names no address');
      const path = await trainerPorts().downloadFolder.fetchUpload(redirectUrl, { id, name });
      dispatch(receiveUploadFileChromeDownloadId(id, path));
    } catch (error) {
      RollbarUtil.warning(`The file of an upload could not be fetched: ${messageOf(error)}`, { id });
    }
  };

interface ChosenFile {
  name: string;
  url: string;
  type?: string;
  size?: number;
}

export type UploadItem = ItemWith<{ files?: ChosenFile[] }>;

/** Stores the files that were chosen in a page. One result for each, in order: its upload, or why there is none. */
export const uploadFiles = (
  workspaceId: string,
  { files = [] }: UploadItem,
): Promise<(ReplayResponse & { id?: string })[]> =>
  Promise.all(files.map(file => uploadFile(workspaceId, file)));

async function uploadFile(workspaceId: string, file: ChosenFile): Promise<ReplayResponse & { id?: string }> {
  const { name, type: contentType } = file;
  try {
    validateFileUploadSize(file);
    const content = new Blob([await contentOf(file)]);
    validateFileUploadSize(content);
    const { apiConfig } = await trainerPorts().service.api();
    const upload = await uploadFileInChunks(
      { workspaceId, name, content, ...(contentType && { contentType }) },
      {
        apiBaseUrl: apiConfig.basePath ?? '',
        authorization: currentAuthorization,
        fetch: fetchAddress,
      },
    );
    return upload as ReplayResponse & { id?: string };
  } catch (error) {
    return { level: 'error', message: messageOf(error) };
  }
}

/** Files of the user's disk have an address that is good in their page only. */
async function contentOf({ url, name }: ChosenFile): Promise<Uint8Array<ArrayBuffer>> {
  if (url.startsWith('blob:')) {
    return (await trainerPorts().testBrowser.readFromPage(url)) as Uint8Array<ArrayBuffer>;
  }
  const { status, data } = await getUploadFileByUrl(url);
  if (typeof data === 'string') throw new Error(`The file "${name}" could not be read (${status}).`);
  return new Uint8Array(await buffer(data));
}

/** The training of a file input has ended. */
export const recordUploadStep = (): StoreAction => ({
  type: 'RECORD_UPLOAD_STEP',
  meta: segmentEventPayload('Razarevo Upload Step Recorded'),
});
