import { useEffect, useRef, useState } from 'react';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { useText } from '../../shell/texts/use-text.ts';

/** Most queries have ended by then, and nobody stops one by a second click that was meant to run it. */
const DEFAULT_STOP_DELAY_MS = 2_000;

interface RunQueryButtonProps {
  disabled?: boolean;
  isRunning: boolean;
  onRun: () => void;
  onStop: () => void;
  stopDelayMs?: number;
}

/** Runs the query, and lets people stop waiting for one that takes long. */
export function RunQueryButton({
  disabled = false,
  isRunning,
  onRun,
  onStop,
  stopDelayMs = DEFAULT_STOP_DELAY_MS,
}: RunQueryButtonProps) {
  const text = useText('database');
  const [canStop, setCanStop] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const run = () => {
    clearTimeout(timer.current);
    setCanStop(false);
    timer.current = setTimeout(() => setCanStop(true), stopDelayMs);
    onRun();
  };

  if (!isRunning) {
    return <SecondaryButton startIcon="play" label={text('query.run')} disabled={disabled} onClick={run} />;
  }
  return canStop ? (
    <SecondaryButton
      startIcon="stop"
      label={text('query.stop.waiting')}
      tooltip={text('query.wait.message')}
      disabled={disabled}
      onClick={onStop}
    />
  ) : (
    <SecondaryButton startIcon="sync" label={text('query.results.wait.message')} disabled />
  );
}
