import type { Ace } from 'ace-builds';
import { lazy, memo, type Ref, Suspense } from 'react';
import { classNames } from '../attributes.ts';
import { Loading } from '../loading.tsx';
import styles from './source-code-editor.module.css';

/** How long an owner that wants to hear less often than with every key waits for the next one. */
export const STANDARD_DEBOUNCE_CHANGE_PERIOD = 250;

export const CODE_EDITOR_DARK_THEME = 'tomorrow_night';

/** Of editors that only show something; a longer text is scrolled. */
export const CODE_EDITOR_MAX_HEIGHT = 400;

export type EditorLanguage =
  'javascript' | 'html' | 'json' | 'xml' | 'mysql' | 'pgsql' | 'sqlserver' | 'sql' | 'graphqlschema' | 'text';

export interface SourceCodeEditorProps {
  text?: string | undefined;
  onChange?: ((text: string, change: Ace.Delta) => void) | undefined;
  /** What was typed last is told sooner when the editor is left, closed, or its form submitted. */
  debounceChangePeriod?: number;
  format?: EditorLanguage;
  isReadOnly?: boolean;
  height?: number | string;
  theme?: string;
  extraCompleters?: Ace.Completer[];
  optionsOverrides?: Partial<Ace.EditorOptions> & Record<string, unknown>;
  ariaLabel?: string;
  name?: string;
  className?: string;
  ref?: Ref<Ace.Editor>;
}

const AceEditor = lazy(() => import('./ace-editor.tsx'));

export const SourceCodeEditor = memo(function SourceCodeEditor({
  height = 240,
  ariaLabel = 'Source code editor',
  className,
  ...editor
}: SourceCodeEditorProps) {
  if (editor.isReadOnly && !editor.text) return null;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset brings a look and a legend of its own
    <div
      role="group"
      aria-label={ariaLabel}
      className={classNames(styles.editor, editor.isReadOnly && styles.readOnly, className)}
      style={{ height }}
    >
      <Suspense fallback={<Loading />}>
        <AceEditor {...editor} ariaLabel={ariaLabel} />
      </Suspense>
    </div>
  );
});
