import { useMemo } from 'react';
import {
  CODE_EDITOR_MAX_HEIGHT,
  type EditorLanguage,
  SourceCodeEditor,
} from '../../../kit/code-editor/source-code-editor.tsx';
import styles from './results.module.css';

interface CodeViewProps {
  ariaLabel: string;
  name?: string;
  text: string;
  format: EditorLanguage;
}

const lineHeight = 18;
/** Where lines are folded, each has to be measured. */
const longestFolded = 200_000;

/** Code to read, as high as it needs to be. */
export function CodeView({ ariaLabel, name, text, format }: CodeViewProps) {
  const isLong = text.length > longestFolded;
  const optionsOverrides = useMemo(
    () => ({
      minLines: 1,
      maxLines: Math.floor(CODE_EDITOR_MAX_HEIGHT / lineHeight),
      wrap: !isLong,
      useWorker: false,
      showFoldWidgets: false,
    }),
    [isLong],
  );
  return (
    <SourceCodeEditor
      isReadOnly
      height="auto"
      className={styles.code ?? ''}
      {...{ ariaLabel, text, format, optionsOverrides }}
      {...(name && { name })}
    />
  );
}
