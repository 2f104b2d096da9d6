import type { ReactNode } from 'react';
import { classNames } from './attributes.ts';
import styles from './empty-states.module.css';
import type { EmptyStatePanelProps } from './types.ts';

/** In place of a list that has nothing yet: what will stand here, and what to do for it. */
export function EmptyStatePanel({
  title,
  description,
  imageProps,
  illustration,
  primaryAction,
  secondaryAction,
  footer,
  customClassName,
}: EmptyStatePanelProps) {
  return (
    <div className={classNames(styles.panel, customClassName)}>
      {imageProps && <img alt="" {...imageProps} />}
      {illustration}
      <h2>{title}</h2>
      {description && <p>{description}</p>}
      {(primaryAction || secondaryAction) && (
        <div className={styles.actions}>
          {primaryAction}
          {secondaryAction}
        </div>
      )}
      {footer}
    </div>
  );
}

interface InfoEmptyStateProps {
  summary: ReactNode;
  body: ReactNode;
  learnMore?: ReactNode;
  /** An address. */
  image?: string;
  classesProp?: Partial<Record<'root' | 'content' | 'summary' | 'body' | 'learnMore' | 'image', string>>;
}

/** Explains a part of the application that has not been used yet. */
export function InfoEmptyState({ summary, body, learnMore, image, classesProp }: InfoEmptyStateProps) {
  const classes: Record<string, string | undefined> = { ...styles, root: styles.info, ...classesProp };
  return (
    <div className={classNames(classes.root, image && styles.withImage)}>
      <div className={classes.content}>
        <div className={classes.summary}>{summary}</div>
        <div className={classes.body}>{body}</div>
        {learnMore && <div className={classes.learnMore}>{learnMore}</div>}
      </div>
      {image && <img className={classes.image} src={image} alt="Empty State" />}
    </div>
  );
}
