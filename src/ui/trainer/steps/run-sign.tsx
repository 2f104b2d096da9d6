import { Icon } from '../../kit/icon.tsx';
import type { IconName } from '../../kit/icons.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './run-sign.module.css';
import type { StepRun } from './step-run.ts';

const signs: Record<StepRun['outcome'], IconName> = {
  passed: 'check',
  healed: 'wrench',
  failed: 'close',
  unmet: 'remove',
  skipped: 'remove',
};

/** How the step went, seen without reading. */
export function RunSign({ run, isRunning }: { run: StepRun | undefined; isRunning: boolean }) {
  const text = useText('trainer');
  if (isRunning) {
    return (
      <Icon
        name="spinner"
        size="sm"
        ariaLabel={text('trainer.run.running')}
        iconClassName={styles.running ?? ''}
      />
    );
  }
  if (!run) return null;
  const { outcome, message } = run;
  return (
    <Icon
      name={signs[outcome]}
      size="xs"
      ariaLabel={text(`trainer.run.${outcome}`)}
      iconClassName={`${styles.sign} ${styles[outcome]}`}
      tooltip={outcome === 'healed' ? message : undefined}
      tooltipPlacement="left"
    />
  );
}
