import { memo } from 'react';
import { classNames } from '../../../ui/kit/attributes.ts';
import type { PageSourceElement } from '../../shared/page-source.ts';
import type { Size } from '../../shared/state.ts';
import { MOBILE_ELEMENT_DISPLAYED_ATTRIBUTES } from '../../shared/vocabulary.ts';
import styles from './element-boxes.module.css';
import type { HighlightBox } from './highlight-boxes.ts';

export const boxId = (at: number): string => `highlight-box-${at}`;

/** Without the package in front, which is the same for all and longer than what it is about. */
const shortClass = (name: string): string => name.split('.').at(-1) ?? name;

const detailsOf = (element: PageSourceElement): [name: string, value: string][] =>
  MOBILE_ELEMENT_DISPLAYED_ATTRIBUTES.flatMap(name => {
    const value = String(element[name] ?? '');
    // Android has the class under both names.
    if (!value || (name === 'type' && element.class)) return [];
    return [[name, name === 'class' ? shortClass(value) : value]];
  });

const nameOf = (element: PageSourceElement): string =>
  String(element.text || element.label || element['content-desc'] || element.name || '') ||
  shortClass(element.type);

interface ElementBoxesProps {
  boxes: readonly HighlightBox[];
  focused: HighlightBox | undefined;
}

/** The edges of the app's elements over the mirrored screen. */
export const ElementBoxes = memo(({ boxes, focused }: ElementBoxesProps) =>
  boxes.map((box, at) => {
    const { id, element, place } = box;
    const { left, top, width, height, xPathDepth } = place;
    const isFocused = element.xpath === focused?.element.xpath;
    return (
      // biome-ignore lint/a11y/useFocusableInteractive: the list has the focus and names the active option
      <div
        key={id}
        id={boxId(at)}
        role="option"
        aria-selected={isFocused}
        aria-label={nameOf(element)}
        data-testid="highlight-box"
        {...{ 'custom-attrs': JSON.stringify(element) }}
        className={classNames(styles.box, isFocused ? styles.focused : focused && styles.dimmed)}
        style={{ left, top, width, height, zIndex: xPathDepth }}
      />
    );
  }),
);

const margin = 8;
const leastWidth = 220;
const lineHeight = 20;
const padding = 16;

/** What the app says of the element, below it, or above it where there is no room. */
export function ElementDetails({ box, screen }: { box: HighlightBox; screen: Size }) {
  const details = detailsOf(box.element);
  const { left, top, width, height } = box.place;
  const wide = Math.min(Math.max(width + 2 * margin, leastWidth), screen.width);
  const high = details.length * lineHeight + padding;
  const below = top + height + margin;
  const isBelow = below + high <= screen.height || top < high;
  const vertical = isBelow
    ? { top: Math.min(below, screen.height - high) }
    : { bottom: screen.height - top + margin };
  const at = Math.max(0, Math.min(left - margin, screen.width - wide));
  return (
    // The option has its name already.
    <div aria-hidden="true" className={styles.details} style={{ left: at, width: wide, ...vertical }}>
      <dl>
        {details.map(([name, value]) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
    </div>
  );
}
