import type { ReactElement } from 'react';
import { Trans, useTranslation } from 'react-i18next';
import type { TextNamespace } from './use-text.ts';

interface RichTextProps {
  namespace: TextNamespace;
  textKey: string;
  /** `count` chooses between singular and plural. */
  values?: Record<string, unknown> & { count?: number };
  /** By the tags that stand in the text: <b>, <muted>. */
  components?: Record<string, ReactElement>;
}

const emphasis = { b: <b /> };

/** A text some of whose words look different. */
export function RichText({ namespace, textKey, values, components }: RichTextProps) {
  const { t } = useTranslation(namespace);
  return (
    <Trans
      t={t as never}
      i18nKey={textKey}
      {...(values && { values })}
      {...(values?.count !== undefined && { count: values.count })}
      components={{ ...emphasis, ...components }}
      // Values come from pages and people: what looks like a tag in them is text.
      tOptions={{ interpolation: { escapeValue: true } }}
      shouldUnescape
    />
  );
}
