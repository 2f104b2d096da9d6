import { useState } from 'react';
import { useParams } from 'react-router';
import { VornUIAppAction } from '../../../shell/channels/local-pages.ts';
import { type LocalRun, LocalRunStatus, LocalRunType } from '../../../trainer/store/slices/output.ts';
import { classNames } from '../../kit/attributes.ts';
import { BaseButton } from '../../kit/buttons.tsx';
import { Icon } from '../../kit/icon.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { useAppSelector } from '../../shell/use-store.ts';
import { WindowBar, WindowPage } from '../frame/window-page.tsx';
import styles from './run-output.module.css';
import { RunOutputLines } from './run-output-lines.tsx';
import { SessionOutput } from './session-output.tsx';

/** What a run or a training session tells, line by line. */
export function RunOutputWindow() {
  const text = useText();
  const { runType, runId } = useParams();
  const hasRun = runId !== undefined && runId !== 'undefined';
  const stored = useAppSelector(({ output }) => (hasRun ? output.localRuns[runId] : undefined));
  const startingUp = [{ logLine: text('run.output.starting'), isUnderWay: true }];
  const run = hasRun ? stored : { status: LocalRunStatus.Stopped, logOutput: startingUp };
  const isTraining = runType === LocalRunType.Training;
  return (
    <WindowPage
      header={
        <WindowBar
          title={text(isTraining ? 'run.output.title.training' : 'run.output.title')}
          note={hasRun && !isTraining && run && <Status run={run} />}
        >
          {runType === LocalRunType.Run && <StopButton isRunning={run?.status === LocalRunStatus.Running} />}
        </WindowBar>
      }
    >
      {isTraining ? (
        <SessionOutput lines={run?.logOutput ?? []} />
      ) : (
        <RunOutputLines lines={run?.logOutput ?? []} />
      )}
    </WindowPage>
  );
}

export default RunOutputWindow;

const outcomes: Partial<Record<string, 'passed' | 'failed'>> = { green: 'passed', red: 'failed' };

/** The last words of a run tell its outcome. */
const outcomeOf = ({ logOutput }: Pick<LocalRun, 'logOutput'>) =>
  logOutput
    .flatMap(({ color, stepNumberPrefix }) => (!stepNumberPrefix && outcomes[color ?? '']) || [])
    .at(-1);

function Status({ run }: { run: Pick<LocalRun, 'status' | 'logOutput'> }) {
  const text = useText();
  const status = (run.status === LocalRunStatus.Complete && outcomeOf(run)) || run.status;
  return (
    <span className={classNames(styles.status, styles[status])}>
      {status === LocalRunStatus.Running && <Icon name="spinner" size="xs" ariaLabel="" />}
      {text(`run.output.${status}`)}
    </span>
  );
}

function StopButton({ isRunning }: { isRunning: boolean }) {
  const text = useText();
  const [isPressed, setPressed] = useState(false);
  function stop() {
    setPressed(true);
    window.desktopApi.send(VornUIAppAction.LOCAL_RUN_STOP, {});
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for forms
    <div role="group" aria-label={text('run.output.controls')} className={styles.stop}>
      <BaseButton
        color="secondary"
        startIcon="stop"
        label={text('run.output.stop')}
        disabled={!isRunning || isPressed}
        onClick={stop}
      />
    </div>
  );
}
