import { Fragment, memo, type ReactNode, type UIEvent, useMemo, useState } from 'react';
import { useText } from '../../shell/texts/use-text.ts';
import { classNames } from '../attributes.ts';
import { IconButton } from '../buttons.tsx';
import { CODE_EDITOR_MAX_HEIGHT } from '../code-editor/source-code-editor.tsx';
import styles from './code-view.module.css';
import { pathAt } from './json-path.ts';
import { lineAt, type TextLines } from './text-lines.ts';

interface CodeViewProps {
  ariaLabel: string;
  lines: TextLines;
  isJson?: boolean;
  /** False while the end of the text is not there yet: nobody copies half of it. */
  isWhole?: boolean;
  /** Called with the path of a value that was clicked, and the text that is shown of it. */
  onPick?: PickValue | undefined;
}

export type PickValue = (path: string, shown: string) => void;

const lineHeight = 18;
/** A text with more lines has only those on the page that are in sight. */
const mostWholeLines = 600;
/** Browsers know no higher elements. */
const greatestHeight = 16_000_000;

/** Text to read, as high as it needs to be. The longest ones are there as quickly as a short one. */
export function CodeView({ ariaLabel, lines, isJson = false, isWhole = true, onPick }: CodeViewProps) {
  const text = useText('common');
  const { length: count } = lines.starts;
  const pick = useMemo(
    () => onPick && ((index: number, shown: string) => onPick(pathAt(lines, index), shown)),
    [lines, onPick],
  );
  const isDrawn = count <= mostWholeLines;
  const [top, setTop] = useState(0);
  const height = Math.min(count * lineHeight, greatestHeight);
  const inSight = Math.ceil(CODE_EDITOR_MAX_HEIGHT / lineHeight) + 1;
  const scrolled = top / Math.max(1, height - CODE_EDITOR_MAX_HEIGHT);
  const first = isDrawn ? 0 : Math.round(Math.min(1, scrolled) * Math.max(0, count - inSight + 1));
  const shown = Array.from(
    { length: isDrawn ? count : Math.min(inSight, count - first) },
    (_, at) => first + at,
  );
  return (
    <div className={styles.around}>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset brings a look and a legend of its own */}
      <div
        role="group"
        aria-label={ariaLabel}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
        tabIndex={0}
        className={styles.view}
        style={{ maxHeight: CODE_EDITOR_MAX_HEIGHT }}
        onScroll={(event: UIEvent<HTMLElement>) => !isDrawn && setTop(event.currentTarget.scrollTop)}
      >
        <div style={isDrawn ? undefined : { height }}>
          <pre className={classNames(styles.lines, isDrawn && styles.folded, onPick && styles.pickable)}>
            {shown.map(index => (
              <Line key={index} line={lineAt(lines, index)} {...{ index, isJson, pick }} />
            ))}
          </pre>
        </div>
      </div>
      <div className={styles.copy}>
        <IconButton
          size="sm"
          iconName="copy"
          disabled={!isWhole}
          ariaLabel={text('code.copy', { name: ariaLabel })}
          onClick={() => void navigator.clipboard.writeText(lines.text)}
        />
      </div>
    </div>
  );
}

interface LineProps {
  line: string;
  index: number;
  isJson: boolean;
  pick: ((index: number, shown: string) => void) | undefined;
}

const Line = memo(({ line, index, isJson, pick }: LineProps) => (
  <>
    {isJson ? valuesOf(line, pick && (shown => pick(index, shown))) : line}
    {'\n'}
  </>
));

/** Strings, numbers and words; a string before a colon is a name. */
const jsonValue = /"(?:[^"\\]|\\.)*"(?!\s*:)|-?\d[\d.eE+-]*|\b(?:true|false|null)\b|"(?:[^"\\]|\\.)*"/g;

/** A line of JSON in which the values stand out from their names. */
function valuesOf(line: string, pick: ((shown: string) => void) | undefined): ReactNode {
  const parts: ReactNode[] = [];
  let end = 0;
  for (const { 0: found, index } of line.matchAll(jsonValue)) {
    if (/^\s*:/.test(line.slice(index + found.length))) continue;
    // A button would break long lines, and nobody has to tab through all values: the keyboard types the path.
    const value = (
      // biome-ignore lint/a11y/noStaticElementInteractions: see above
      // biome-ignore lint/a11y/useKeyWithClickEvents: see above
      <b key={index} onClick={pick && (() => pick(found))}>
        {found}
      </b>
    );
    parts.push(line.slice(end, index), value);
    end = index + found.length;
  }
  return (
    <Fragment>
      {parts}
      {line.slice(end)}
    </Fragment>
  );
}
