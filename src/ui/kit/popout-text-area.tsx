/*
 * Lays a larger text area over a field while open, and shows just the field otherwise. The area
 * edits its own copy of the text and reports each change to the caller.
 */
import { Popper } from '@mui/material';
import { type ChangeEvent, type FocusEvent, type ReactNode, useId, useState } from 'react';
import styles from './popout-text-area.module.css';

interface PopoutTextAreaProps {
  open: boolean;
  /** The field that it belongs to. */
  children: ReactNode;
  initialValue?: string;
  initialWidth: number;
  initialRows?: number;
  onChange?: (event: ChangeEvent<HTMLTextAreaElement>) => void;
  onBlur?: (event: FocusEvent<HTMLTextAreaElement>) => void;
  ariaLabel?: string | undefined;
  id?: string;
}

/** More room for a long text, over the field that shows its beginning. */
export function PopoutTextArea({
  open,
  children,
  initialValue = '',
  initialWidth,
  initialRows = 4,
  onChange,
  onBlur,
  ariaLabel,
  id,
}: PopoutTextAreaProps) {
  const ownId = useId();
  // State, not a ref: the popper needs its anchor, so setting the element has to cause the render
  // that draws it.
  const [strip, setStrip] = useState<HTMLElement | null>(null);
  const [text, setText] = useState(initialValue);
  // Remembers the last value from outside. If that goes from "a" to "b", typed text is replaced by
  // "b"; a render that brings "a" again leaves it alone. Updating it here also ends the repeated
  // render.
  const [given, setGiven] = useState(initialValue);
  if (initialValue !== given) {
    setGiven(initialValue);
    setText(initialValue);
  }
  // Comes after the hooks, so their order holds and typed text survives closing.
  if (!open) return children;
  // With an initialWidth of 300, a window 320 pixels wide gives 288, a wider one 300.
  const width = { minWidth: `min(${initialWidth}px, calc(100vw - 32px))` };
  return (
    <div className={styles.around}>
      <div ref={setStrip} className={styles.strip} style={{ width: initialWidth }} />
      {children}
      {strip && (
        <Popper open disablePortal anchorEl={strip} placement="bottom-start" className={styles.layer ?? ''}>
          <div className={styles.paper} style={width}>
            <textarea
              id={id ?? ownId}
              aria-label={ariaLabel}
              rows={initialRows}
              style={width}
              className={styles.text}
              value={text}
              ref={putCaretAtEnd}
              onChange={event => {
                setText(event.target.value);
                onChange?.(event);
              }}
              onBlur={onBlur}
            />
          </div>
        </Popper>
      )}
    </div>
  );
}

/**
 * Being one constant function, it runs on mounting and, with null, on removal. An inline ref would
 * run at each render and throw the caret to the end with every key.
 */
function putCaretAtEnd(area: HTMLTextAreaElement | null): void {
  area?.focus({ preventScroll: true });
  area?.setSelectionRange(area.value.length, area.value.length);
}
