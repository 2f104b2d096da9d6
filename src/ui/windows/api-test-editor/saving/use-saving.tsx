import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import type { Plan } from '../../../../api/models/index.ts';
import { formValuesDiffer } from '../../../../api-tests/document/form-values.ts';
import { prepareApiFlowForSave, prepareApiTestForSave } from '../../../../api-tests/document/saved-form.ts';
import type { ApiFlow, ApiTestFormValues } from '../../../../api-tests/document/types.ts';
import type { ApiTestEditorWindow, SavedValues } from '../../../../api-tests/editor-window/contract.ts';
import { flowsInUse } from '../../../../api-tests/files/file-references.ts';
import { ApiTestSaveError, type PartialSave } from '../../../../api-tests/saving/save-error.ts';
import { formValuesAfterSave, saveApiTest } from '../../../../api-tests/saving/save-test.ts';
import { messageOf } from '../../../../model/page/reporting.ts';
import { later } from '../../../kit/later.tsx';
import { useNotice } from '../../../kit/notices.tsx';
import { useGetApiWrapper } from '../../../shell/api-wrapper.ts';
import { type Text, useText } from '../../../shell/texts/use-text.ts';
import { useChangeDocument } from '../document/use-change-document.ts';
import { useEditorDocument } from '../document/use-document.ts';
import { useApiTestFiles } from '../files/file-context.ts';
import { mergeAfterSave } from './merge-after-save.ts';

const UnsavedFilesDialog = later(
  async () => (await import('../files/unsaved-files-dialog.tsx')).UnsavedFilesDialog,
);

interface SavingSettings {
  /** The document as the service has it; none for a new test. */
  stored: ApiTestFormValues | undefined;
  branchName: string;
  planForNewTest: Plan | undefined;
  afterSave: (...saved: SavedValues) => Promise<void>;
  keepUnsaved: ApiTestEditorWindow['keepUnsaved'];
  keepSave: ApiTestEditorWindow['keepSave'];
}

/** How long nobody has to type until it is looked whether there is something to save. */
const quietMs = 250;

const savedForm = (flows: ApiTestFormValues['flows']) =>
  Object.fromEntries(Object.entries(flows).map(([key, flow]) => [key, prepareApiFlowForSave(flow)]));

function untouchedFlows({ flows }: ApiTestFormValues, stored: ApiTestFormValues | undefined): Set<string> {
  const isUntouched = ([key, flow]: [string, ApiFlow]) =>
    JSON.stringify(flow) === JSON.stringify(stored?.flows[key]);
  return new Set(
    Object.entries(flows)
      .filter(isUntouched)
      .map(([key]) => key),
  );
}

function explain(error: unknown, text: Text): string {
  if (!(error instanceof ApiTestSaveError)) return messageOf(error);
  const { kind, reason, partial } = error;
  return partial.overwrites ? text('save.conflict') : text(`save.failed.${kind}`, { reason });
}

/** Saves the test, after its files. `save` gives what was saved, or nothing where it was not. */
export function useSaving(settings: SavingSettings) {
  const { stored, branchName, planForNewTest, afterSave } = settings;
  const text = useText('apiTestEditor');
  const notify = useNotice();
  const store = useEditorDocument();
  const change = useChangeDocument();
  const getApiWrapper = useGetApiWrapper();
  const { stagedFiles } = useApiTestFiles();
  const [isSaving, setSaving] = useState(false);
  const [isAskedForFiles, setAskedForFiles] = useState<{ go: (withFiles: boolean) => void }>();
  const lastSaved = useRef(stored);
  const storedBranch = useRef(branchName);
  const earlierAttempt = useRef<PartialSave>(undefined);
  /** Takes back what the user was told of it. */
  const failure = useRef<() => void>(undefined);
  const [isChanged, setChanged] = useState(store.document !== stored);

  const hasChanges = useCallback(
    () => !lastSaved.current || formValuesDiffer(store.document, lastSaved.current),
    [store],
  );
  const latestKeep = useRef((_isChanged: boolean) => {});
  latestKeep.current = isChanged => {
    // The version of another branch is none to compare with.
    const known = storedBranch.current === branchName ? lastSaved.current : undefined;
    settings.keepUnsaved(isChanged ? { document: store.document, stored: known, branchName } : undefined);
  };
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const look = () => {
      // At once, so that nobody has to wait for the button; what was typed and taken back is no change, though.
      setChanged(true);
      clearTimeout(timer);
      timer = setTimeout(() => {
        const isChanged = hasChanges();
        setChanged(isChanged);
        latestKeep.current(isChanged);
      }, quietMs);
    };
    const stop = store.listen([], look);
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, [store, hasChanges]);

  const write = async (): Promise<SavedValues | undefined> => {
    const sent = store.document;
    const before = lastSaved.current;
    // The version of another branch, opened meanwhile, has no part in it.
    const isStillOpen = () => lastSaved.current === before;
    setSaving(true);
    failure.current?.();
    try {
      const known = storedBranch.current === branchName ? lastSaved.current : undefined;
      const result = await saveApiTest({
        newTest: prepareApiTestForSave(sent),
        newFlowsById: savedForm(flowsInUse(sent)),
        storedFlows: known && savedForm(known.flows),
        branch: branchName,
        untouchedFlows: storedBranch.current === branchName ? untouchedFlows(sent, known) : new Set(),
        planForNewTest,
        getApiWrapper,
        keepUnderWay: settings.keepSave,
        earlierAttempt: earlierAttempt.current,
      });
      if (isStillOpen()) {
        earlierAttempt.current = undefined;
        const saved = formValuesAfterSave(sent, result);
        lastSaved.current = saved;
        storedBranch.current = branchName;
        change(now => mergeAfterSave(now, sent, saved, result));
        setChanged(hasChanges());
      }
      return [result.updatedTest, branchName, result.updatedPlan];
    } catch (error) {
      if (error instanceof ApiTestSaveError && isStillOpen()) earlierAttempt.current = error.partial;
      failure.current = notify(explain(error, text), {
        kind: 'error',
        persist: true,
        // The one of the attempt before may still be on its way out.
        preventDuplicate: false,
      });
      return undefined;
    } finally {
      setSaving(false);
    }
  };

  const saveNow = async (): Promise<SavedValues | undefined> => {
    if (stagedFiles.length) {
      const goesOn = await new Promise<boolean>(go => setAskedForFiles({ go }));
      setAskedForFiles(undefined);
      if (!goesOn) return undefined;
    }
    return write();
  };
  const latest = useRef(saveNow);
  latest.current = saveNow;
  const underWay = useRef<Promise<SavedValues | undefined>>(undefined);
  /** One after the other: the next save needs the ids that the one before it brings. */
  const save = (): Promise<SavedValues | undefined> => {
    const before = underWay.current;
    const next = async () => {
      const earlier = await before;
      // Of a save that failed the user has been told.
      return before && (!earlier || !hasChanges()) ? earlier : latest.current();
    };
    const own = next().finally(() => {
      if (underWay.current === own) underWay.current = undefined;
    });
    underWay.current = own;
    return own;
  };
  const dialog: ReactNode = isAskedForFiles && (
    <UnsavedFilesDialog
      onComplete={() => isAskedForFiles.go(true)}
      onClose={() => isAskedForFiles.go(false)}
    />
  );
  return {
    isChanged,
    isSaved: lastSaved.current !== stored && !isChanged,
    hasChanges,
    isSaving,
    /** The files of the test are asked about here. */
    dialog,
    save,
    /** For the button: the web application hears of it, the user too. */
    saveAndTell: async () => {
      if (!hasChanges()) return;
      const saved = await save();
      if (!saved) return;
      await afterSave(...saved).catch(error => notify(messageOf(error), { kind: 'error' }));
    },
    /** Another version of the test stands in the editor now. */
    setStored: (values: ApiTestFormValues | undefined, branch: string) => {
      lastSaved.current = values;
      storedBranch.current = branch;
      earlierAttempt.current = undefined;
      setChanged(hasChanges());
    },
  };
}
