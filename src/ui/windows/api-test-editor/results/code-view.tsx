import { Fragment, memo, type ReactNode, type UIEvent, useState } from 'react';
import { classNames } from '../../../kit/attributes.ts';
import { IconButton } from '../../../kit/buttons.tsx';
import { CODE_EDITOR_MAX_HEIGHT } from '../../../kit/code-editor/source-code-editor.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import styles from './code-view.module.css';
import { lineAt, type TextLines } from './text-lines.ts';

interface CodeViewProps {
  ariaLabel: string;
  lines: TextLines;
  isJson?: boolean;
}

const lineHeight = 18;
/** A text with more lines has only those on the page that are in sight. */
const mostWholeLines = 600;
/** Browsers know no higher elements. */
const greatestHeight = 16_000_000;

/** Text to read, as high as it needs to be. The longest ones are there as quickly as a short one. */
export function CodeView({ ariaLabel, lines, isJson = false }: CodeViewProps) {
  const text = useText('apiTestEditor');
  const { length: count } = lines.starts;
  const isWhole = count <= mostWholeLines;
  const [top, setTop] = useState(0);
  const height = Math.min(count * lineHeight, greatestHeight);
  const inSight = Math.ceil(CODE_EDITOR_MAX_HEIGHT / lineHeight) + 1;
  const scrolled = top / Math.max(1, height - CODE_EDITOR_MAX_HEIGHT);
  const first = isWhole ? 0 : Math.round(Math.min(1, scrolled) * Math.max(0, count - inSight + 1));
  const shown = Array.from(
    { length: isWhole ? count : Math.min(inSight, count - first) },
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
        onScroll={(event: UIEvent<HTMLElement>) => !isWhole && setTop(event.currentTarget.scrollTop)}
      >
        <div style={isWhole ? undefined : { height }}>
          <pre className={classNames(styles.lines, isWhole && styles.folded)}>
            {shown.map(index => (
              <Line key={index} line={lineAt(lines, index)} isJson={isJson} />
            ))}
          </pre>
        </div>
      </div>
      <div className={styles.copy}>
        <IconButton
          size="sm"
          iconName="copy"
          ariaLabel={text('code.copy', { name: ariaLabel })}
          onClick={() => void navigator.clipboard.writeText(lines.text)}
        />
      </div>
    </div>
  );
}

const Line = memo(({ line, isJson }: { line: string; isJson: boolean }) => (
  <>
    {isJson ? valuesOf(line) : line}
    {'\n'}
  </>
));

/** Strings, numbers and words; a string before a colon is a name. */
const jsonValue = /"(?:[^"\\]|\\.)*"(?!\s*:)|-?\d[\d.eE+-]*|\b(?:true|false|null)\b|"(?:[^"\\]|\\.)*"/g;

/** A line of JSON in which the values stand out from their names. */
function valuesOf(line: string): ReactNode {
  const parts: ReactNode[] = [];
  let end = 0;
  for (const { 0: found, index } of line.matchAll(jsonValue)) {
    if (/^\s*:/.test(line.slice(index + found.length))) continue;
    parts.push(line.slice(end, index), <b key={index}>{found}</b>);
    end = index + found.length;
  }
  return (
    <Fragment>
      {parts}
      {line.slice(end)}
    </Fragment>
  );
}
