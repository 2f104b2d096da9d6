/*
 * Announces that something is loading, with bouncing dots, a twinkling sign or neither, and an
 * optional message below. The region is marked busy and polite, and the signs carry no label of
 * their own, so the message is the only text in it.
 */
import { classNames } from './attributes.ts';
import { Icon } from './icon.tsx';
import styles from './loading.module.css';
import type { LoadingProps } from './types.ts';

export function Loading({ variant = 'bouncy', message, isFullScreen, isInline }: LoadingProps) {
  return (
    <div
      aria-busy="true"
      aria-live="polite"
      data-testid="Loading"
      className={classNames(styles.loading, isFullScreen && styles.fullScreen, isInline && styles.inline)}
    >
      {variant === 'bouncy' && <BouncyLoading />}
      {variant === 'ai' && <Icon name="ai_loading" size={isInline ? 'sm' : 'lg'} ariaLabel="" />}
      {message && <p className={styles.message}>{message}</p>}
    </div>
  );
}

/** The pulse runs along the row: each dot is a little further in its cycle than the one after it. */
const dots = [
  { color: 'var(--good)', startsAtSeconds: 0.2 },
  { color: 'var(--pink)', startsAtSeconds: 0.15 },
  { color: 'var(--yellow)', startsAtSeconds: 0.1 },
  { color: 'var(--teal)', startsAtSeconds: 0.05 },
  { color: 'var(--accent)', startsAtSeconds: 0 },
];

/**
 * The minus sign makes a delay a head start: "-0.2s" shows the first dot as if it had already
 * moved for 0.2 seconds. Colors are the keys, so each has to be unique.
 */
const BouncyLoading = () => (
  <div className={styles.dots}>
    {dots.map(({ color, startsAtSeconds }) => (
      <span key={color} style={{ background: color, animationDelay: `-${startsAtSeconds}s` }} />
    ))}
  </div>
);
