import { closePreivewFrame } from '../../../trainer/store/actions/secondary-windows.ts';
import { PrimaryButton } from '../../kit/buttons.tsx';
import { type EditorLanguage, SourceCodeEditor } from '../../kit/code-editor/source-code-editor.tsx';
import { useEscapeKey } from '../../kit/use-escape-key.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './javascript.module.css';

const options = {
  fontSize: 14,
  showGutter: true,
  showLineNumbers: true,
  highlightActiveLine: true,
};

interface OutputPreviewPanelProps {
  previewValue: string;
  editorMode: EditorLanguage;
  closePreview: () => void;
}

/** A value that is too long for its field. */
function OutputPreviewPanel({ previewValue, editorMode, closePreview }: OutputPreviewPanelProps) {
  const text = useText('snippets');
  useEscapeKey(closePreview);
  return (
    <div className={styles.preview}>
      <h2>{text('preview.title')}</h2>
      {previewValue ? (
        <SourceCodeEditor
          isReadOnly
          height="100%"
          text={previewValue}
          format={editorMode}
          ariaLabel={text('preview.title')}
          optionsOverrides={options}
        />
      ) : (
        <p>{text('trainer:form.value.empty')}</p>
      )}
      <footer>
        <PrimaryButton label={text('common:button.close')} onClick={closePreview} />
      </footer>
    </div>
  );
}

/** JSON and markup are told by how they begin. */
const languageOf = (value: string): EditorLanguage =>
  /^\s*[[{"]/.test(value) ? 'json' : /^\s*</.test(value) ? 'html' : 'javascript';

export default function OutputPreviewScreen() {
  const dispatch = useAppDispatch();
  const value = useAppSelector(state => state.codeEditor.previewValue) ?? '';
  return (
    <OutputPreviewPanel
      previewValue={value}
      editorMode={languageOf(value)}
      closePreview={() => dispatch(closePreivewFrame())}
    />
  );
}
