/*
 * Shows a body in one of four states: empty, still being prepared, binary, or readable text.
 * `useDisplayText` delivers the prepared text, which may at first be only the beginning of a long
 * one. The checks run in that order, and the code view is reached only when there is text to show.
 */
import { CodeView, type PickValue } from '../../../kit/code-view/code-view.tsx';
import { Loading } from '../../../kit/loading.tsx';
import { formatFileSize } from '../../../shell/texts/file-size.ts';
import { i18n } from '../../../shell/texts/i18n.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { MaskingToggle } from './masking.tsx';
import styles from './results.module.css';
import { useDisplayText } from './use-display-text.ts';

interface ResponseBodyViewerProps {
  ariaLabel: string;
  body?: string | undefined;
  contentData?: Uint8Array | undefined;
  contentType?: string | undefined;
  /** In bytes. */
  contentLength?: number | undefined;
  /**
   * Passed on to the code view. The hint about picking appears only for JSON, and only once the
   * whole text is there.
   */
  onPick?: PickValue | undefined;
}

/** What was sent or answered, as text that can only be read. */
export function ResponseBodyViewer({
  ariaLabel,
  body,
  contentData,
  contentType,
  contentLength,
  onPick,
}: ResponseBodyViewerProps) {
  const text = useText('apiTestEditor');
  // Has to stay above the returns below, as React needs the same hooks at every render.
  const shown = useDisplayText({ body, contentData, contentType });
  // A length alone is enough to go on, even when neither bytes nor text came along. Checking this
  // first keeps an empty body from showing the loading message.
  if (!contentLength && !contentData?.length && !body) {
    return <Caption label={ariaLabel}>{text('body.empty')}</Caption>;
  }
  if (!shown) return <Loading message={text('body.preparing')} />;
  if (shown.isBinary) {
    // The given length goes first; the number of bytes at hand stands in when there is none.
    const size = formatFileSize(contentLength ?? contentData?.length, i18n.language);
    return <Caption label={ariaLabel}>{text('body.binary', { size, contentType })}</Caption>;
  }
  return (
    <>
      <div className={styles.contentType}>
        <span className="visually-hidden">{text('api.test.editor.response.content')}: </span>
        <span className={styles.kind} title={contentType}>
          {contentType}
        </span>
        <MaskingToggle hasSecrets={shown.hasSecrets} />
      </div>
      <CodeView
        isWhole={!shown.isBeginning}
        ariaLabel={ariaLabel}
        lines={shown}
        isJson={shown.isJson}
        onPick={onPick}
      />
      {shown.isBeginning ? (
        <p role="status" className={styles.caption}>
          {text('body.beginning')}
        </p>
      ) : (
        onPick && shown.isJson && <p className={styles.caption}>{text('response.pick')}</p>
      )}
    </>
  );
}

/**
 * The label names the group for screen readers, so a caption is still announced as belonging to
 * this body.
 */
const Caption = ({ label, children }: { label: string; children: string }) => (
  // biome-ignore lint/a11y/useSemanticElements: a fieldset brings a look and a legend of its own
  <p role="group" aria-label={label} className={styles.caption}>
    {children}
  </p>
);
