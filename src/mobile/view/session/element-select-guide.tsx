/*
 * Shows a short note with a title and one or two lines, chosen by the kind of highlight alone. It
 * keeps no state.
 */
import { Icon } from '../../../ui/kit/icon.tsx';
import type { IconName } from '../../../ui/kit/icons.ts';
import { useText } from '../../../ui/shell/texts/use-text.ts';
import { OverlayHighlightType } from '../../shared/vocabulary.ts';
import styles from './notes.module.css';

/** How to pick what a form asks for. */
export function ElementSelectGuide({ highlightType }: { highlightType: OverlayHighlightType }) {
  const text = useText('trainer');
  // Only the visual type asks for an area to be drawn; every other type gets the texts for picking
  // an element.
  const isVisual = highlightType === OverlayHighlightType.Visual;
  // The text key also serves as the React key, so it must not occur twice in a list. The second
  // element line is about moving between elements, which has no counterpart when an area is drawn.
  const lines: [icon: IconName, key: string][] = isVisual
    ? [['mouse-pointer', 'trainer.mobile.overlay.select.area.text']]
    : [
        ['mouse-pointer', 'trainer.mobile.overlay.select.element.text1'],
        ['swap_arrows', 'trainer.mobile.overlay.select.element.text2'],
      ];
  return (
    <section className={styles.note} data-testid="element-select-overlay-guide">
      <h2>{text(isVisual ? 'trainer.mobile.overlay.select.area.title' : 'trainer.assert.select')}</h2>
      {lines.map(([icon, key]) => (
        <p key={key}>
          <Icon name={icon} size="sm" ariaLabel="" />
          {text(key)}
        </p>
      ))}
    </section>
  );
}
