import { MOBILE_ELEMENT_DISPLAYED_ATTRIBUTES } from '../../../mobile/shared/vocabulary.ts';
import { type MobileElementSelector, truncateText } from '../../../model/page/index.ts';
import { capitalizeFirstLetter } from '../../kit/text-comparison.ts';
import { Tip } from '../../kit/tip.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './mobile-element-details.module.css';

const MAX_LENGTH = 60;
const shorten = (text: string) => (text.length > MAX_LENGTH ? `${truncateText(text, MAX_LENGTH)}…` : text);

/** What the app says of the element that was picked. */
export function MobileElementDetails({ selector: { iOS, android } }: { selector: MobileElementSelector }) {
  const text = useText('trainer');
  const details = iOS ?? android;
  if (!details?.xpath) return <p>{text('form.mobile.element.unknown')}</p>;
  return (
    <dl className={styles.details}>
      {MOBILE_ELEMENT_DISPLAYED_ATTRIBUTES.map(attribute => {
        const value = String(details[attribute] ?? '');
        return (
          value && (
            <div key={attribute}>
              <dt>{capitalizeFirstLetter(attribute)}:</dt>
              <dd>
                <Tip text={value} placement="top">
                  <span>{shorten(value)}</span>
                </Tip>
              </dd>
            </div>
          )
        );
      })}
    </dl>
  );
}
