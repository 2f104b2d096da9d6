import { memo } from 'react';
import type { Phrase as SaidPhrase } from '../../../model/page/index.ts';
import styles from './sentence.module.css';
import { phraseIn, sentenceIn } from './sentence-language.ts';
import { partsOfDescription, type SentencePart, withPlainVariables } from './sentence-parts.ts';

interface SentenceProps {
  /** The step model's words. */
  sentence?: SaidPhrase | string | undefined;
  /** The user's own words take their place. */
  description?: string | undefined;
  language: string;
}

/** What a step does, its verb and its target readable at a glance. */
export const Sentence = memo(function Sentence({ sentence = '', description, language }: SentenceProps) {
  return <Words parts={description ? partsOfDescription(description) : sentenceIn(language, sentence)} />;
});

/** What a step works on, drawn as in its sentence. */
export const Phrase = ({ phrase, language }: { phrase: SaidPhrase; language: string }) => (
  <Words parts={phraseIn(language, phrase)} />
);

/** What nobody has to read comes after the rest, in one line. */
function Words({ parts }: { parts: readonly SentencePart[] }) {
  const quiet = parts
    .filter(({ kind }) => kind === 'quiet')
    .map(({ text }) => text)
    .join(', ');
  return (
    <>
      {draw(parts.filter(({ kind }) => kind !== 'quiet'))}
      {quiet && (
        <span className={styles.quiet} title={withPlainVariables(quiet)}>
          {draw(partsOfDescription(quiet))}
        </span>
      )}
    </>
  );
}

const draw = (parts: readonly SentencePart[]) =>
  parts.map(({ kind, text }, at) =>
    kind === 'text' ? (
      text
    ) : (
      // biome-ignore lint/suspicious/noArrayIndexKey: the words of a sentence stay in their places
      <span key={at} className={styles[kind]}>
        {text}
      </span>
    ),
  );
