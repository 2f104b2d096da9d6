import { elementPhrase } from '../../../find/selectors/index.ts';
import { type FindDescriptor, type FindOptions, isAutoHealAuthorized } from '../../../model/page/index.ts';
import {
  getOrdinalOption,
  hasAttributeOptionSelected,
  type RepeatedElementOption,
} from '../../../trainer/store/find-configuration/options.ts';
import { i18n } from '../../shell/texts/i18n.ts';
import { RichText } from '../../shell/texts/rich-text.tsx';
import type { Text } from '../../shell/texts/use-text.ts';
import { wordsIn } from '../steps/sentence-language.ts';
import styles from './find-criteria-badge.module.css';
import { ordinalText } from './option-texts.tsx';

/** Which element a step takes. */
export function describeFindCriteria(
  text: Text,
  { selector, type }: FindDescriptor,
  options: readonly RepeatedElementOption[],
  repeatedElementDetected: boolean,
) {
  const ordinal = repeatedElementDetected ? getOrdinalOption(options) : undefined;
  const parts = [
    'find.criteria',
    repeatedElementDetected && 'repeated',
    ordinal && 'ordinal',
    hasAttributeOptionSelected(options) && 'attributes',
  ];
  return (
    <RichText
      namespace="trainer"
      textKey={parts.filter(Boolean).join('.')}
      values={{
        element: wordsIn(i18n.language, elementPhrase({ selector, ...(type && { type }) })),
        ordinal: ordinal && ordinalText(text, ordinal),
      }}
      components={{ muted: <span className={styles.muted} /> }}
    />
  );
}

/** How long it is waited for, and what then. */
export function describeWaitUntil(findOptions: FindOptions, isMobile: boolean) {
  const seconds = findOptions.waitUntil?.timeoutSeconds;
  if (!isMobile && !seconds) return null;
  const then = isMobile ? 'mobile' : isAutoHealAuthorized({ findOptions }) ? 'heal' : 'fail';
  return <RichText namespace="trainer" textKey={`find.criteria.wait.${then}`} values={{ seconds }} />;
}
