/*
 * Shows rows of names and values as a table, sorted by name and cut into pages, with secrets
 * masked as the surrounding masking context says. Rows are sorted first and cut afterwards, so the
 * order runs on across pages. The toggle and the cells share one notion of a secret: a telling
 * name, or a known secret inside the value.
 */
import type { ReactNode } from 'react';
import { useState } from 'react';
import { HIDDEN_VALUE } from '../../../../model/page/index.ts';
import { classNames } from '../../../kit/attributes.ts';
import { IconButton } from '../../../kit/buttons.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { MaskingToggle, useMasking } from './masking.tsx';
import styles from './results.module.css';
import { holdsSecret, isSensitiveName, maskSecrets } from './secrets.ts';

export interface DisplayRow {
  key?: string | null;
  /**
   * Only strings are checked and masked; an element is rendered as it is given.
   */
  value?: ReactNode;
  description?: ReactNode;
  valueClassName?: string | undefined;
  disabled?: boolean | undefined;
}

/** On one page; a longer table has several. */
const pageLimit = 100;

/** Names and values that can only be read, in alphabetical order. */
export function KeyValueRowsTable({ rows }: { rows: readonly DisplayRow[] }) {
  const text = useText('apiTestEditor');
  const { secrets, isMasked } = useMasking();
  // Counted from 0: page 1 shows the sorted rows 100 to 199. With 250 rows, page 2 is the last,
  // since 3 * 100 >= 250 disables the next button.
  const [page, setPage] = useState(0);
  if (!rows.length) return <p className={styles.caption}>{text('rows.none')}</p>;
  // Sorts a copy, because `sort` works in place and the rows belong to the caller. A row without a
  // key sorts as an empty name.
  const sorted = [...rows].sort((a, b) => (a.key ?? '').localeCompare(b.key ?? ''));
  // Does not look at `isMasked`, otherwise the toggle would vanish as soon as the values are
  // shown.
  const isSecret = ({ key, value }: DisplayRow) =>
    typeof value === 'string' && (isSensitiveName(key ?? '') || holdsSecret(value, secrets));
  // A telling name hides the whole value; under another name only the secret parts are replaced.
  const shown = ({ key, value }: DisplayRow) => {
    if (!isMasked || typeof value !== 'string') return value;
    return isSensitiveName(key ?? '') ? HIDDEN_VALUE : maskSecrets(value, secrets);
  };
  return (
    <>
      <div className={styles.contentType}>
        <MaskingToggle hasSecrets={rows.some(isSecret)} />
        {rows.length > pageLimit && (
          <>
            <IconButton
              size="sm"
              iconName="keyboard_arrow_left"
              ariaLabel={text('common:table.page.previous')}
              disabled={page === 0}
              onClick={() => setPage(page - 1)}
            />
            <IconButton
              size="sm"
              iconName="keyboard_arrow_right"
              ariaLabel={text('common:table.page.next')}
              disabled={(page + 1) * pageLimit >= rows.length}
              onClick={() => setPage(page + 1)}
            />
          </>
        )}
      </div>
      <table className={styles.rows}>
        <tbody>
          {sorted.slice(page * pageLimit, (page + 1) * pageLimit).map((row, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a name can come more than once
            <tr key={index} className={classNames(row.disabled && styles.off)}>
              <th scope="row">{row.key}</th>
              <td className={row.valueClassName}>{shown(row)}</td>
              {sorted.some(({ description }) => description) && <td>{row.description}</td>}
            </tr>
          ))}
        </tbody>
      </table>
    </>
  );
}
