import { memo } from 'react';
import styles from './sentence.module.css';
import { partsOfDescription, partsOfSentence } from './sentence-parts.ts';

interface SentenceProps {
  /** The step model's words. */
  sentence?: string | undefined;
  /** The user's own words take their place. */
  description?: string | undefined;
}

/** What a step does, its verb and its target readable at a glance. */
export const Sentence = memo(function Sentence({ sentence = '', description }: SentenceProps) {
  const parts = description ? partsOfDescription(description) : partsOfSentence(sentence);
  return parts.map(({ kind, text }, at) =>
    kind === 'text' ? (
      text
    ) : (
      // biome-ignore lint/suspicious/noArrayIndexKey: the words of a sentence stay in their places
      <span key={at} className={styles[kind]}>
        {text}
      </span>
    ),
  );
});
