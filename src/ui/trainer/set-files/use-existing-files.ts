/*
 * Reads the uploads of the active organization from the store as a sorted list.
 */
import { useMemo } from 'react';
import type { FileUpload } from '../../../api/models/index.ts';
import { getPresentRecordingState } from '../../../trainer/store/selectors.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';

/** The uploads of the workspace by their names. */
export function useExistingFiles(): FileUpload[] {
  const { activeOrgId } = useAppSelector(getPresentRecordingState);
  const uploads = useAppSelector(state => state.uploads.byOrganization[activeOrgId]);
  // Object.values makes a new array, so sorting leaves the store alone. Uploads without a name
  // sort as empty text.
  return useMemo(
    () => Object.values(uploads ?? {}).sort((a, b) => (a.name ?? '').localeCompare(b.name ?? '')),
    [uploads],
  );
}
