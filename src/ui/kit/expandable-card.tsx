/*
 * Frames one entry of a draggable list with a title, buttons to expand and delete it, and its
 * content. It keeps no state: the buttons report to the caller, and moving is left to
 * `DraggableListItem`, so the card belongs inside a `DraggableList`.
 */
import type { ReactNode } from 'react';
import { useText } from '../shell/texts/use-text.ts';
import { classNames } from './attributes.ts';
import { IconButton } from './buttons.tsx';
import { DraggableListItem, type DragHandleProps } from './draggable-list.tsx';
import styles from './expandable-card.module.css';

interface ExpandableCardProps {
  /** Names the card, its buttons and, with `valueId`, its place in the list. */
  label: string;
  /**
   * Has to stay with the entry when it moves, and to be unique among cards of the same `label`:
   * `Step` and 4 give the drag id `Step-4`.
   */
  valueId: string | number;
  valueIndex: number;
  expanded: boolean;
  setExpanded: (expanded: boolean) => void;
  /**
   * Runs at the first click; a question beforehand is up to the caller.
   */
  handleDelete: () => void;
  /**
   * Takes away the two buttons, but has no effect on dragging.
   */
  readOnly?: boolean;
  /** The title is the handle by which the card is dragged. */
  renderTitle: (dragHandleProps: DragHandleProps) => ReactNode;
  /**
   * Drawn whether or not the card is expanded, so the caller leaves out what a closed card should
   * not show.
   */
  children?: ReactNode;
}

/** One entry of a list that people edit in place and bring into order. */
export function ExpandableCard({
  label,
  valueId,
  valueIndex,
  expanded,
  setExpanded,
  handleDelete,
  readOnly = false,
  renderTitle,
  children,
}: ExpandableCardProps) {
  const text = useText('common');
  return (
    <DraggableListItem
      draggableId={`${label}-${valueId}`}
      index={valueIndex}
      renderContent={dragHandleProps => (
        <section aria-label={text('card.label', { label })} className={styles.card}>
          <header className={classNames(styles.header, expanded && styles.expanded)}>
            <div className={styles.title}>{renderTitle(dragHandleProps)}</div>
            {!readOnly && (
              <>
                <IconButton
                  iconName={expanded ? 'expandLess' : 'expandMore'}
                  size="sm"
                  ariaLabel={text('card.edit', { label })}
                  aria-expanded={expanded}
                  onClick={() => setExpanded(!expanded)}
                />
                <IconButton
                  iconName="delete"
                  size="sm"
                  ariaLabel={text('card.delete', { label })}
                  onClick={handleDelete}
                />
              </>
            )}
          </header>
          {children}
        </section>
      )}
    />
  );
}
