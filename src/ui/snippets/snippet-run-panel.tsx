/*
 * Offers a button that runs a snippet and a field with its result. The panel keeps no result
 * itself: `onRun` tells the parent, which passes back the text and whether it is stale. The field
 * holds one piece of state, whether its larger view is open, and that view shows the same value.
 */
import { useRef, useState } from 'react';
import { IconButton, SecondaryButton } from '../kit/buttons.tsx';
import { Floating } from '../kit/floating.tsx';
import { TextField } from '../kit/text-field.tsx';
import { useText } from '../shell/texts/use-text.ts';
import styles from './snippet-run-panel.module.css';

interface ResultPreviewFieldProps {
  value?: string | undefined;
  label: string;
  /**
   * Falls back to the label without the stale mark, so the accessible name stays the same when a
   * result grows old.
   */
  ariaLabel?: string;
  multiline?: boolean | undefined;
  /**
   * Counts only together with `multiline`.
   */
  rowsToDisplay?: number | undefined;
  /** The code has changed since. */
  staleResult?: boolean | undefined;
  disabled?: boolean;
  onChange?: (value: string) => void;
}

/** A value that may be longer than its field, with a larger view of it. */
function ResultPreviewField({
  value,
  label,
  ariaLabel = label,
  multiline,
  rowsToDisplay,
  staleResult = false,
  disabled,
  onChange,
}: ResultPreviewFieldProps) {
  const text = useText('common');
  // The larger view is anchored to this wrapper around the button.
  const button = useRef<HTMLDivElement>(null);
  const [isOpen, setOpen] = useState(false);
  // An undefined value becomes an empty string to keep the field controlled. The expand button
  // depends on the value alone, not on `disabled`: a long result can be opened although its field
  // cannot be edited. With no value the button is disabled and its tooltip changes.
  return (
    <div className={styles.result}>
      <TextField
        value={value ?? ''}
        label={staleResult ? text('result.stale', { label }) : label}
        ariaLabel={ariaLabel}
        disabled={disabled}
        multiline={multiline}
        rows={multiline ? rowsToDisplay : undefined}
        onChange={event => onChange?.(event.target.value)}
      />
      <div ref={button} className={styles.expand}>
        <IconButton
          iconName="launch"
          size="sm"
          ariaLabel={text('popover.expand.label')}
          tooltip={text(value ? 'popover.expand.tooltip' : 'popover.expand.empty')}
          disabled={!value}
          onClick={() => setOpen(!isOpen)}
        />
      </div>
      {isOpen && (
        <Floating
          id="text-popover"
          role="dialog"
          aria-label={label}
          anchor={button}
          placement="top-end"
          onClose={() => setOpen(false)}
          className={styles.popover}
        >
          <IconButton
            iconName="close"
            size="xs"
            ariaLabel={text('popover.close.label')}
            className={styles.close ?? ''}
            onClick={() => setOpen(false)}
          />
          <pre className={styles.value}>{value}</pre>
        </Floating>
      )}
    </div>
  );
}

interface SnippetRunPanelProps {
  onRun: () => void;
  /** When the button goes down: the fields are still as they were. */
  preRun?: () => void;
  result?: string | undefined;
  /**
   * Blocks the run button, for instance during a run; the result field is disabled in any case.
   */
  disabled?: boolean;
  multiline?: boolean;
  rowsToDisplay?: number;
  staleResult?: boolean;
}

/** Tries a snippet out and shows what it gives. */
export function SnippetRunPanel({
  onRun,
  preRun,
  result,
  disabled = false,
  multiline,
  rowsToDisplay,
  staleResult,
}: SnippetRunPanelProps) {
  const text = useText('snippets');
  // `preRun` is tied to mouse down because that event comes before the focused field loses focus,
  // and so before blur handlers can change anything; `onRun` follows with the click.
  return (
    <section className={styles.panel}>
      <h3>{text('snippet.results.title')}</h3>
      <div className={styles.row}>
        <SecondaryButton
          startIcon="play"
          label={text('snippet.run.button')}
          disabled={disabled}
          onClick={onRun}
          {...(preRun && { onMouseDown: preRun })}
        />
        <ResultPreviewField
          disabled
          label={text('snippet.results.label')}
          value={result}
          {...{ multiline, rowsToDisplay, staleResult }}
        />
      </div>
    </section>
  );
}
