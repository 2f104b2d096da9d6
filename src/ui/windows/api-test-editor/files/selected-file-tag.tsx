/*
 * Renders a file's name as a chip whose icon, tooltip and accessible label tell whether the file
 * is in the service's store or still waits for the save.
 */
import { TagChip } from '../../../kit/chips.tsx';
import { Tip } from '../../../kit/tip.tsx';
import { useText } from '../../../shell/texts/use-text.ts';

interface SelectedFileTagProps {
  fileName: string;
  /** In the service's store, not only on this machine. */
  isCloud: boolean;
  onClear?: (() => void) | undefined;
  size?: 'small' | 'medium';
  /** In letters. */
  maxWidth?: number | undefined;
}

export function SelectedFileTag({ fileName, isCloud, onClear, size, maxWidth }: SelectedFileTagProps) {
  const text = useText('apiTestEditor');
  // The limit includes the ellipsis: with maxWidth 10, a name of 12 letters shows 9 letters and
  // "…", and the tooltip then puts the whole name above the state.
  const isCut = maxWidth !== undefined && fileName.length > maxWidth;
  const state = text(isCloud ? 'selected.file.tag.exists.in.cloud' : 'selected.file.tag.uploaded.when.saved');
  return (
    <Tip text={isCut ? `${fileName}\n${state}` : state}>
      <TagChip
        label={isCut ? `${fileName.slice(0, maxWidth - 1)}…` : fileName}
        icon={isCloud ? 'cloud_upload' : 'insertDriveFile'}
        ariaLabel={state}
        color="primary"
        {...(size && { size })}
        {...(onClear && { onDelete: onClear })}
      />
    </Tip>
  );
}
