import { type MouseEvent, memo, useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import type { RendererType } from '../../../shell/channels/local-pages.ts';
import { openPathInNewAppWindow } from '../../../shell/channels/windows.ts';
import type { LogLine } from '../../../trainer/store/slices/output.ts';
import { classNames } from '../../kit/attributes.ts';
import { Icon } from '../../kit/icon.tsx';
import type { IconName } from '../../kit/icons.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { withFineQuotes } from '../../trainer/steps/sentence-parts.ts';
import styles from './run-output.module.css';

const colors = ['cyan', 'green', 'magenta', 'red', 'yellow'];

/** How a step went, by the colour of its line. */
const signs: Partial<Record<string, IconName>> = { green: 'check', yellow: 'wrench', red: 'times' };

const outcomes: Partial<Record<string, string>> = {
  cyan: 'running',
  green: 'passed',
  yellow: 'healed',
  red: 'failed',
};

interface RunOutputLineProps {
  line: LogLine;
  position: number;
}

export const RunOutputLine = memo(function RunOutputLine({ line, position }: RunOutputLineProps) {
  const { logLine, stepNumberPrefix = '', timestamp, color = '', pathLink, isUnderWay } = line;
  const { i18n } = useTranslation();
  const text = useText('trainer');
  const place = useRef<HTMLLIElement>(null);
  useLayoutEffect(() => {
    const row = place.current;
    // Of many lines that come at once the last one says where to go.
    if (row && !row.nextElementSibling) row.scrollIntoView({ block: 'nearest' });
  }, []);
  const sign = isUnderWay
    ? 'spinner'
    : (signs[color] ?? (stepNumberPrefix || line.isStop ? 'remove' : undefined));
  const outcome = outcomes[color] ? text(`trainer.run.${outcomes[color]}`) : '';
  const words = withFineQuotes(logLine);
  return (
    <li
      ref={place}
      data-position={position}
      className={classNames(
        styles.line,
        colors.includes(color) && styles[color],
        !stepNumberPrefix && styles.note,
      )}
    >
      <time>
        {timestamp !== undefined && (
          <>
            {new Date(timestamp).toLocaleTimeString(i18n.language)}
            <span className={styles.hidden}> - </span>
          </>
        )}
      </time>
      {stepNumberPrefix && <span className={styles.number}>{stepNumberPrefix}</span>}
      {sign && <Icon name={sign} size="xs" ariaLabel={outcome} iconClassName={styles.sign} />}
      <p>{pathLink ? <PathLink {...pathLink}>{words}</PathLink> : words}</p>
    </li>
  );
});

function PathLink({ link = '', renderer, children }: { link?: string; renderer: string; children: string }) {
  function open(event: MouseEvent) {
    event.preventDefault();
    openPathInNewAppWindow(link, renderer as RendererType);
  }
  return (
    <a href={link} onClick={open}>
      {children}
    </a>
  );
}
