import type { ReactNode } from 'react';
import { sendToHelpDocs } from '../../../trainer/store/actions/web-application.ts';
import { classNames } from '../../kit/attributes.ts';
import { Icon } from '../../kit/icon.tsx';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './links.module.css';

interface HelpDocsLinkProps {
  /** The help site's topic. */
  slug: string;
  className?: string;
  children?: ReactNode;
}

export function HelpDocsLink({ slug, className, children }: HelpDocsLinkProps) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  return (
    <button
      type="button"
      className={classNames(styles.link, !children && 'learn-more-link', className)}
      onClick={event => {
        event.stopPropagation();
        dispatch(sendToHelpDocs(slug));
      }}
    >
      {children ?? (
        <>
          {text('trainer.variable.set.string.link')} <Icon name="open_in_new" size="xs" ariaLabel="" />
        </>
      )}
    </button>
  );
}
