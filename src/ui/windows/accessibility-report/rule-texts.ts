import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { AffectedElement, Check, RuleResult } from './check-results.ts';

type Message = string | Record<string, string>;

/** The engine's own translation of its rules. */
interface RuleTexts {
  rules: Record<string, { help: string; description: string }>;
  checks: Record<string, { fail?: Message; incomplete?: Message }>;
}

/** The engine reports in English; other languages come when somebody reads a report in them. */
export function useRuleTexts(): RuleTexts | undefined {
  const { i18n } = useTranslation();
  const [texts, setTexts] = useState<RuleTexts>();
  const isJapanese = i18n.language === 'ja';
  useEffect(() => {
    if (!isJapanese) return;
    import('axe-core/locales/ja.json').then(
      module => setTexts(module.default as unknown as RuleTexts),
      error => console.warn('The rules are not there in Japanese', error),
    );
  }, [isJapanese]);
  return isJapanese ? texts : undefined;
}

export function wordsOfRule({ id = '', help, description }: RuleResult, texts: RuleTexts | undefined) {
  return { help, description, ...texts?.rules[id] };
}

/** What to change about the element, a sentence for each. */
export function advice(
  { any = [], all = [], none = [] }: AffectedElement,
  texts: RuleTexts | undefined,
): string[] {
  const sentences = [...any, ...all, ...none].map(check => translated(check, texts) ?? check.message ?? '');
  return [...new Set(sentences)].filter(Boolean);
}

/** Nothing where the engine would have to fill in more than values. */
function translated({ id = '', data }: Check, texts: RuleTexts | undefined): string | undefined {
  const { fail } = texts?.checks[id] ?? {};
  const values = (typeof data === 'object' && data !== null ? data : {}) as Record<string, unknown>;
  const text = typeof fail === 'object' ? (fail[String(values.messageKey)] ?? fail.default) : fail;
  const filled = text?.replaceAll(/\$\{\s*data\.(\w+)\s*\}/g, (whole, name: string) =>
    values[name] === undefined ? whole : String(values[name]),
  );
  return filled?.includes('${') ? undefined : filled;
}
