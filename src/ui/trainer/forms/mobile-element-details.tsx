import type { MobileElementSelector } from '../../../model/page/index.ts';
import { capitalizeFirstLetter } from '../../kit/text-comparison.ts';
import { Tip } from '../../kit/tip.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './mobile-element-details.module.css';

/** By which people tell an element of an app from its neighbours. */
const attributes = [
  'text',
  'label',
  'name',
  'value',
  'content-desc',
  'resource-id',
  'type',
  'class',
  'xpath',
] as const;

const MAX_LENGTH = 60;
const shorten = (text: string) => (text.length > MAX_LENGTH ? `${text.slice(0, MAX_LENGTH)}…` : text);

/** What the app says of the element that was picked. */
export function MobileElementDetails({ selector: { iOS, android } }: { selector: MobileElementSelector }) {
  const text = useText('trainer');
  const details = iOS ?? android;
  if (!details?.xpath) return <p>{text('form.mobile.element.unknown')}</p>;
  return (
    <dl className={styles.details}>
      {attributes.map(attribute => {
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
