/*
 * Connects a form with the upload window: the returned function opens it, and a message brings
 * back the chosen ids, which are resolved to uploads from the store and given to the callback. The
 * listener is set up once and reads callback and uploads through a ref, so it sees those of the
 * latest render.
 */
import { useEffect, useRef } from 'react';
import type { FileUpload } from '../../../api/models/index.ts';
import {
  closeFileUploadSelectionWindow,
  openFileUploadSelectionWindow,
  PushFileActionMessageType,
} from '../../../trainer/store/actions/push-files.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';

/** Opens the window in which uploads are chosen; it closes with the form, for which it is. */
export function useChosenUploads(take: (uploads: FileUpload[]) => void): () => void {
  const dispatch = useAppDispatch();
  const uploads = useAppSelector(state => state.uploads.fileUploads);
  const latest = useRef({ take, uploads });
  latest.current = { take, uploads };
  // True from opening until a choice arrives; the cleanup uses it to decide whether to close the
  // window.
  const hasOpened = useRef(false);
  useEffect(() => {
    const stop = window.desktopApi.on(
      PushFileActionMessageType.setExistingUpload,
      ({ ids }: { ids: string[] }) => {
        hasOpened.current = false;
        // Ids that the store does not know are dropped, so the callback may get fewer uploads than
        // were chosen, or none.
        latest.current.take(ids.flatMap(id => latest.current.uploads[id] ?? []));
      },
    );
    return () => {
      stop?.();
      if (hasOpened.current) dispatch(closeFileUploadSelectionWindow());
    };
  }, [dispatch]);
  return () => {
    hasOpened.current = true;
    dispatch(openFileUploadSelectionWindow());
  };
}
