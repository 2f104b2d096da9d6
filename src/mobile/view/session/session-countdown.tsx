import { useEffect, useRef, useState } from 'react';
import { classNames } from '../../../ui/kit/attributes.ts';
import { TextButton } from '../../../ui/kit/buttons.tsx';
import { Icon } from '../../../ui/kit/icon.tsx';
import { useText } from '../../../ui/shell/texts/use-text.ts';
import styles from './session-header.module.css';

/** From here on people should save. */
export const nearEndMs = 2 * 60_000;

/** The milliseconds until then, never less than none; anew each second. */
export function useTimeRemaining(endTime: number | undefined): number | undefined {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (endTime === undefined) return;
    const timer = setInterval(() => setNow(Date.now()), 1_000);
    return () => clearInterval(timer);
  }, [endTime]);
  return endTime === undefined ? undefined : Math.max(0, endTime - now);
}

function toClock(remainingMs: number): string {
  const seconds = Math.ceil(remainingMs / 1_000);
  const parts = [Math.floor(seconds / 3_600), Math.floor(seconds / 60) % 60, seconds % 60];
  const shown = parts[0] ? parts : parts.slice(1);
  return shown.map((part, at) => (at ? String(part).padStart(2, '0') : part)).join(':');
}

interface SessionCountdownProps {
  /** In milliseconds since the epoch. */
  endTime: number;
  countdownOverFunc: (isOver: boolean) => void;
  extendTrainingSessionFunc: () => void;
  sessionCanBeExtended: boolean;
}

/** How long the device of the cloud stays. */
export function SessionCountdown({
  endTime,
  countdownOverFunc,
  extendTrainingSessionFunc,
  sessionCanBeExtended,
}: SessionCountdownProps) {
  const text = useText('trainer');
  const remaining = useTimeRemaining(endTime) ?? 0;
  const isOver = remaining === 0;
  const tell = useRef(countdownOverFunc);
  tell.current = countdownOverFunc;
  // What was extended in the last second is not over after all.
  useEffect(() => tell.current(isOver), [isOver]);
  return (
    <>
      <span className={classNames(styles.countdown, remaining <= nearEndMs && styles.near)} role="timer">
        <Icon name="clock" size="sm" ariaLabel="" />
        {isOver ? (
          text('trainer.mobile.session.expired.label')
        ) : (
          <>
            {text('trainer.mobile.session.expires.in.label')} <b>{toClock(remaining)}</b>
          </>
        )}
      </span>
      {sessionCanBeExtended && !isOver && (
        <TextButton label={text('trainer.mobile.session.extend.label')} onClick={extendTrainingSessionFunc} />
      )}
    </>
  );
}
