/*
 * Draws one line of a run's log: the time, the step's number, a sign for how it went, and its
 * words. `useLineTexts` gathers what depends on the language, and the result is passed to the
 * lines, so that a time formatter need not be made for each of them. The sentence and the remark
 * are put into that language and joined by a line break. A line with a path becomes a link
 * instead, which opens in a window of its own.
 */
import { type MouseEvent, useLayoutEffect, useMemo, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { RendererType } from '../../../shell/channels/local-pages.ts';
import { openPathInNewAppWindow } from '../../../shell/channels/windows.ts';
import type { LogLine, StepRemark } from '../../../trainer/store/slices/output.ts';
import { classNames } from '../../kit/attributes.ts';
import { Icon } from '../../kit/icon.tsx';
import type { IconName } from '../../kit/icons.ts';
import { type Text, useText } from '../../shell/texts/use-text.ts';
import { tellIn } from '../../trainer/steps/sentence-language.ts';
import styles from './run-output.module.css';

/**
 * Only these are looked up as classes in the stylesheet; a line of another colour goes without
 * one.
 */
const colors = ['cyan', 'green', 'magenta', 'red', 'yellow'];

/** How a step went, by the colour of its line. */
const signs: Partial<Record<string, IconName>> = { green: 'check', yellow: 'wrench', red: 'times' };

/**
 * Ends of text keys, such as `trainer.run.healed` for yellow. A colour that is not here, such as
 * magenta, leaves the label of the sign empty.
 */
const outcomes: Partial<Record<string, string>> = {
  cyan: 'running',
  green: 'passed',
  yellow: 'healed',
  red: 'failed',
};

/** What all lines need of the user's language. */
interface LineTexts {
  /** The time of day with its seconds. */
  time: Intl.DateTimeFormat;
  text: Text;
  language: string;
}

export function useLineTexts(): LineTexts {
  const { i18n } = useTranslation();
  const text = useText('trainer');
  const time = useMemo(
    () => new Intl.DateTimeFormat(i18n.language, { timeStyle: 'medium' }),
    [i18n.language],
  );
  return { time, text, language: i18n.language };
}

/** Below a step's sentence stands what there is to say about it. */
function remarkIn({ text, language }: LineTexts, { about, reason, goesOn }: StepRemark): string {
  // The reason is told in one of three ways: as the element in the text for healing, by itself, or
  // inside the text named after `about`. Only the last of these looks at `goesOn`.
  const told = tellIn(language, reason);
  if (about === 'healed') return text('common:run.healed', { element: told });
  if (about === 'attempt' || about === 'passed' || about === 'told') return told;
  const remark = text(`common:run.${about}`, { reason: told });
  return goesOn ? `${remark} ${text('common:run.goes.on')}` : remark;
}

interface RunOutputLineProps {
  line: LogLine;
  texts: LineTexts;
  /** The newest one is brought into view once, when it comes. */
  isNewest: boolean;
}

export function RunOutputLine({ line, texts, isNewest }: RunOutputLineProps) {
  const { logLine, said, stepNumberPrefix = '', timestamp, color = '', pathLink, isUnderWay } = line;
  const place = useRef<HTMLLIElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: later lines do not scroll back to it
  useLayoutEffect(() => {
    // `nearest` scrolls no further than it must, and not at all if the line is in sight already.
    if (isNewest) place.current?.scrollIntoView({ block: 'nearest' });
  }, []);
  // Being under way goes before the colour, and the colour before the fallback. A cyan line with a
  // step number gets `spinner` while it runs and `remove` otherwise; a note with no number, stop
  // or known colour gets no sign.
  const sign = isUnderWay
    ? 'spinner'
    : (signs[color] ?? (stepNumberPrefix || line.isStop ? 'remove' : undefined));
  const outcome = outcomes[color] ? texts.text(`trainer.run.${outcomes[color]}`) : '';
  const isReport = pathLink?.renderer === RendererType.AccessibilityReport;
  const { language } = texts;
  const sentence = tellIn(language, said ?? logLine);
  const remark = line.remark && remarkIn(texts, line.remark);
  // A report is told by its count alone, without sentence or remark. The count is compared with
  // `undefined` so that 0 problems is still told as a count.
  const words = isReport
    ? line.problems === undefined
      ? texts.text('common:run.output.report')
      : texts.text('common:run.output.report.problems', { count: line.problems })
    : [sentence, remark].filter(Boolean).join('\n');
  // Only the first line gets the style of a sentence. The rest is cut off by length and so keeps
  // its line break: `Click\nHealed` is drawn as `Click` and `\nHealed`.
  const [firstLine = ''] = words.split('\n');
  return (
    <li
      ref={place}
      className={classNames(
        styles.line,
        colors.includes(color) && styles[color],
        !stepNumberPrefix && styles.note,
      )}
    >
      <time>
        {timestamp !== undefined && (
          <>
            {texts.time.format(timestamp)}
            <span className={styles.hidden}> - </span>
          </>
        )}
      </time>
      {stepNumberPrefix && <span className={styles.number}>{stepNumberPrefix}</span>}
      {sign && <Icon name={sign} size="xs" ariaLabel={outcome} iconClassName={styles.sign} />}
      <p>
        {pathLink ? (
          <PathLink {...pathLink}>{words}</PathLink>
        ) : (
          <>
            <span className={styles.sentence}>{firstLine}</span>
            {words.slice(firstLine.length)}
          </>
        )}
      </p>
    </li>
  );
}

function PathLink({ link = '', renderer, children }: { link?: string; renderer: string; children: string }) {
  function open(event: MouseEvent) {
    // Keeps the browser from following `href` in this window as well.
    event.preventDefault();
    openPathInNewAppWindow(link, renderer as RendererType);
  }
  return (
    <a href={link} onClick={open}>
      {children}
    </a>
  );
}
