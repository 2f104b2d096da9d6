import { makeRequestWithRetry } from '../host/service-requests.ts';

interface SignedAddresses {
  signed_upload_url: string;
  signed_download_url: string;
}

/** Addresses at which one file of the workspace is written and read without a log-in. */
export function createSignedUrlsForWorkspace(
  workspaceId: string,
  kmsUnsupported = false,
): Promise<SignedAddresses> {
  const path = `/workspaces/${encodeURIComponent(workspaceId)}/artifacts/urls`;
  return makeRequestWithRetry(
    kmsUnsupported ? `${path}?kms_unsupported=true` : path,
    undefined,
    undefined,
    'POST',
  );
}
