import { Collapse } from '@mui/material';
import { type MouseEvent, type ReactNode, useId, useState } from 'react';
import { classNames } from '../../kit/attributes.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { DropupAwareDropdown } from '../../kit/dropdown.tsx';
import type { DropdownItem } from '../../kit/types.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './expandable-card.module.css';

interface ExpandableCardProps {
  /** Built when the card opens; what it holds by itself is gone once it closes. */
  content: ReactNode;
  renderTitle: (isOpen: boolean) => ReactNode;
  titleContentRight?: ReactNode;
  initiallyCollapsed?: boolean;
  hideCollapse?: boolean;
  isCardHeaderClickable?: boolean;
  moreActionsOptions?: DropdownItem[];
  /** Of the header and the body, and of the whole card. */
  customCardClassName?: string | undefined;
  customCardWrapperClassName?: string | undefined;
  dataTestId?: string;
  /** For an owner that opens and closes the card itself. */
  isOpenExternal?: boolean;
  setOpenExternal?: (isOpen: boolean) => void;
  expandLabel?: string;
}

/** A part of a window that can be folded up to its title. */
export function ExpandableCard({
  content,
  renderTitle,
  titleContentRight,
  initiallyCollapsed = false,
  hideCollapse = false,
  isCardHeaderClickable = false,
  moreActionsOptions = [],
  customCardClassName,
  customCardWrapperClassName,
  dataTestId,
  isOpenExternal,
  setOpenExternal,
  expandLabel,
}: ExpandableCardProps) {
  const text = useText('common');
  const bodyId = useId();
  const [ownIsOpen, setOwnOpen] = useState(!initiallyCollapsed);
  const isOpen = isOpenExternal ?? ownIsOpen;
  const toggle = () => (setOpenExternal ?? setOwnOpen)(!isOpen);
  const toggleByHeader = (event: MouseEvent<HTMLElement>) => {
    const isOnControl = (event.target as Element).closest('button, a, input, textarea, [role]');
    // What is clicked in a menu is no part of the header, though React says so.
    if (!isOnControl && event.currentTarget.contains(event.target as Element)) toggle();
  };
  return (
    <section className={customCardWrapperClassName} data-testid={dataTestId}>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard has the button in it */}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a larger target for the button in it */}
      <div
        className={classNames(styles.header, isCardHeaderClickable && styles.clickable, customCardClassName)}
        onClick={isCardHeaderClickable ? toggleByHeader : undefined}
      >
        <div className={styles.title}>{renderTitle(isOpen)}</div>
        {titleContentRight && <div className={styles.right}>{titleContentRight}</div>}
        <div className={styles.actions}>
          {moreActionsOptions.length > 0 && (
            <DropupAwareDropdown
              alignRight
              trainerHeight={window.innerHeight}
              toggle={<IconButton iconName="moreVert" ariaLabel={text('card.more.actions')} />}
              items={[
                ...moreActionsOptions,
                { key: 'expand-card', label: text(isOpen ? 'card.close' : 'card.open'), onClick: toggle },
              ]}
            />
          )}
          {!hideCollapse && (
            <IconButton
              iconName="expandLess"
              ariaLabel={expandLabel ?? text('show.more')}
              aria-expanded={isOpen}
              aria-controls={isOpen ? bodyId : undefined}
              className={styles.toggle ?? ''}
              onClick={toggle}
            />
          )}
        </div>
      </div>
      <Collapse in={isOpen} unmountOnExit id={bodyId}>
        <div className={customCardClassName}>{content}</div>
      </Collapse>
    </section>
  );
}
