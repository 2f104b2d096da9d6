import { useEffect, useState } from 'react';
import type { FileUpload } from '../../../../api/models/index.ts';
import { pruneFlowFileReferences } from '../../../../api-tests/document/file-references.ts';
import type { ApiFlow, FileReference, RequestFile } from '../../../../api-tests/document/types.ts';
import { flowsInUse, pruneStagedFiles } from '../../../../api-tests/files/file-references.ts';
import { PrimaryButton } from '../../../kit/buttons.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import type { Path } from '../document/document-store.ts';
import { flowPath, useDocumentValue, useEditorDocument } from '../document/use-document.ts';
import { useApiTestFiles } from './file-context.ts';
import { FileSelectionDialog } from './file-selection-dialog.tsx';
import { SelectedFileTag } from './selected-file-tag.tsx';

interface BodyFileSelectorProps {
  flowId: string;
  /** Of a file body, or of a form-data row. */
  bodyFieldName: Path;
  onChange: (file: Pick<RequestFile, 'src' | 'vornFile'>) => void;
  onClear: () => void;
  size?: 'small' | 'medium';
  className?: string;
}

/** The file that a request sends, or the way to choose one. */
export function BodyFileSelector({
  flowId,
  bodyFieldName,
  onChange,
  onClear,
  size = 'medium',
  className,
}: BodyFileSelectorProps) {
  const text = useText('apiTestEditor');
  const { fileUploads, stagedFiles, setStagedFiles } = useApiTestFiles();
  const { src, vornFile } = useDocumentValue<RequestFile | undefined>(bodyFieldName) ?? {};
  const [isChoosing, setChoosing] = useState(false);
  const uploaded = fileUploads.find(({ id }) => vornFile?.id && id === vornFile.id);
  const local = stagedFiles.find(({ path }) => path === src);
  // The list of uploads may lack a file that the service has.
  const name = uploaded?.name ?? local?.name ?? (vornFile?.id ? vornFile.name : undefined);
  useFileBookkeeping(flowId, uploaded, local !== undefined);

  if (name) {
    return (
      <SelectedFileTag
        fileName={name}
        isCloud={!!vornFile?.id}
        onClear={onClear}
        size={size}
        maxWidth={size === 'small' ? 15 : undefined}
      />
    );
  }
  return (
    <span className={className}>
      <PrimaryButton
        size={size}
        label={text('file.request.selection.select.file')}
        onClick={() => setChoosing(true)}
      />
      {isChoosing && (
        <FileSelectionDialog
          onClose={() => setChoosing(false)}
          onChosen={file => {
            setChoosing(false);
            if ('path' in file) {
              setStagedFiles([...stagedFiles.filter(({ path }) => path !== file.path), file]);
              onChange({ src: file.path, vornFile: { name: file.name, type: file.content_type } });
            } else {
              const { id, name: fileName = '', content_type } = file;
              onChange({
                src: fileName,
                vornFile: { name: fileName, ...(id && { id }), ...(content_type && { type: content_type }) },
              });
            }
          }}
        />
      )}
    </span>
  );
}

/** The flow lists exactly the uploaded files that its steps send, the window the local ones. */
function useFileBookkeeping(flowId: string, uploaded: FileUpload | undefined, isLocal: boolean): void {
  const store = useEditorDocument();
  const { stagedFiles, setStagedFiles } = useApiTestFiles();
  // biome-ignore lint/correctness/useExhaustiveDependencies: when the file is another one
  useEffect(() => {
    const flow = store.document.flows[flowId];
    if (!flow) return;
    const before = flow.file_references ?? [];
    const copy: ApiFlow = { ...flow, file_references: [...before] };
    if (uploaded?.id && !before.some(({ id }) => id === uploaded.id)) {
      const { id, name, content_type: type, file_size: size } = uploaded;
      copy.file_references!.push({ id, name, type, size } as FileReference);
    }
    pruneFlowFileReferences(copy);
    if (copy.file_references?.length !== before.length) {
      store.write(flowPath(flowId, 'file_references'), copy.file_references);
    }
    if (!isLocal) pruneStagedFiles(flowsInUse(store.document), stagedFiles, setStagedFiles);
  }, [store, flowId, uploaded?.id, isLocal]);
}
