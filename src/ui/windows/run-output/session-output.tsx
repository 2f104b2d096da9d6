import { useTranslation } from 'react-i18next';
import type { LogLine } from '../../../trainer/store/slices/output.ts';
import { classNames } from '../../kit/attributes.ts';
import { EmptyStatePanel } from '../../kit/empty-states.tsx';
import { Icon } from '../../kit/icon.tsx';
import type { IconName } from '../../kit/icons.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { type Block, toBlocks } from './replays.ts';
import { RunOutputLines } from './run-output-lines.tsx';
import styles from './session-output.module.css';

const signs: Record<Exclude<Block['outcome'], 'note'>, IconName> = {
  running: 'spinner',
  passed: 'check',
  failed: 'times',
  paused: 'pause',
  unmet: 'remove',
};

/** What a training session has played: a block for each replay, the newest first and open. */
export function SessionOutput({ lines }: { lines: readonly LogLine[] }) {
  const text = useText();
  const blocks = toBlocks(lines);
  if (!blocks.length) {
    return <EmptyStatePanel title={text('session.empty')} description={text('session.empty.text')} />;
  }
  const newest = blocks.find(({ outcome }) => outcome !== 'note');
  return blocks.map(block => <Replay key={block.number} block={block} isNewest={block === newest} />);
}

function Replay({ block, isNewest }: { block: Block; isNewest: boolean }) {
  const { outcome, began, seconds, before, shown, failedStep } = block;
  const text = useText();
  const { i18n } = useTranslation();
  const time = began && new Intl.DateTimeFormat(i18n.language, { timeStyle: 'short' }).format(began);
  if (outcome === 'note') {
    const isReport = shown.some(({ pathLink }) => pathLink);
    return (
      <section className={classNames(styles.replay, styles.note)}>
        {isReport && (
          <h2 className={styles.head}>
            <Icon name="visibility" size="sm" ariaLabel="" />
            {text('trainer:trainer.add.accessibility')}
            <small>{time}</small>
          </h2>
        )}
        <RunOutputLines isFollowed={false} lines={[...before, ...shown]} />
      </section>
    );
  }
  const healed = [...before, ...shown].filter(({ color }) => color === 'yellow').length;
  const count = before.length + shown.length;
  // In an older replay only what went wrong is looked for again.
  const open = isNewest || outcome === 'failed' ? shown : [];
  const folded = open.length ? before : [...before, ...shown];
  const words = {
    running: text('run.output.running'),
    passed: text('run.output.passed'),
    failed: text('session.failed', { step: failedStep }),
    paused: text('session.paused'),
    unmet: text('session.nothing'),
  };
  return (
    <section className={styles.replay}>
      <h2 className={classNames(styles.head, styles[outcome])}>
        <Icon name={signs[outcome]} size="sm" ariaLabel="" />
        {words[outcome]}
        <small>
          {[time, seconds && text('trainer:trainer.replay.seconds', { count: seconds })]
            .filter(Boolean)
            .join(' · ')}
        </small>
      </h2>
      {open.length > 0 && <RunOutputLines isFollowed={false} lines={open} />}
      {folded.length > 0 && (
        <details open={isNewest && !open.length}>
          <summary>
            <Icon name="caret-right" size="xs" ariaLabel="" />
            {open.length
              ? text('session.before', { count: folded.length })
              : text(healed ? 'session.steps.healed' : 'session.steps', { count, healed })}
          </summary>
          <RunOutputLines isFollowed={false} lines={folded} />
        </details>
      )}
    </section>
  );
}
