/*
 * Renders headers as a line of words in which the chosen one is plain text and the others are
 * buttons, followed by the child at the chosen index. The choice is kept inside as well as
 * reported to the owner, and a new index from the owner takes precedence.
 */
import { Fragment, type ReactNode, useState } from 'react';
import styles from './variables.module.css';

interface MinimalTabToggleProps {
  /**
   * A plain string serves as both label and React key, so strings have to differ from one another.
   */
  headers: readonly (string | { label: string; tabKey: string })[];
  /** Between two headers. */
  delimiter?: string;
  selectedIndexExternal: number;
  setSelectedIndexExternal: (index: number) => void;
  /** One for each header. */
  children?: ReactNode[];
}

/** A choice between two or three views that takes no more room than its words. */
export function MinimalTabToggle({
  headers,
  delimiter,
  selectedIndexExternal,
  setSelectedIndexExternal,
  children,
}: MinimalTabToggleProps) {
  // The index last received from the owner. Comparing with it during rendering shows when the
  // owner has moved, and the selection follows.
  const [given, setGiven] = useState(selectedIndexExternal);
  const [selected, setSelected] = useState(selectedIndexExternal);
  if (given !== selectedIndexExternal) {
    setGiven(selectedIndexExternal);
    setSelected(selectedIndexExternal);
  }
  const tabs = headers.map(header =>
    typeof header === 'string' ? { label: header, tabKey: header } : header,
  );
  return (
    <>
      <span className={styles.toggle}>
        {tabs.map(({ label, tabKey }, index) => (
          <Fragment key={tabKey}>
            {index > 0 && delimiter && <span aria-hidden>{delimiter}</span>}
            {index === selected ? (
              <span aria-current="true" className={styles.chosen}>
                {label}
              </span>
            ) : (
              <button
                type="button"
                onClick={() => {
                  // Takes effect even if the owner does not pass the new index back, because the
                  // index it gives then stays unchanged and resets nothing.
                  setSelected(index);
                  setSelectedIndexExternal(index);
                }}
              >
                {label}
              </button>
            )}
          </Fragment>
        ))}
      </span>
      {children?.[selected]}
    </>
  );
}
