/*
 * Draws one rule as a card that starts closed: its sign, title and level in the header, and inside
 * it the description, the affected elements and a link to help. The level picks the sign, the
 * style and the word beside the title, and decides how much the details tell. Title and details
 * take their words from the same translation, and keep the engine's own until that is loaded.
 */
import { classNames } from '../../kit/attributes.ts';
import { Icon } from '../../kit/icon.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { ExpandableCard } from '../frame/expandable-card.tsx';
import styles from './accessibility-report.module.css';
import { type Impact, type RuleResult, signs } from './check-results.ts';
import { advice, useRuleTexts, wordsOfRule } from './rule-texts.ts';

interface RuleCardProps {
  result: RuleResult;
  /** In place of the rule's own impact. */
  cardClassOverride?: Impact | 'passing';
  /** For rules without an outcome, whatever their impact. */
  typeOverride?: 'incomplete' | 'inapplicable';
}

export function AccessibilityRuleCard({ result, cardClassOverride, typeOverride }: RuleCardProps) {
  const text = useText('accessibility');
  const texts = useRuleTexts();
  // The caller's word goes before the rule's own. A violation without an impact is listed as minor
  // and comes with that override; without it the card would look like a passed rule.
  const level = typeOverride ?? cardClassOverride ?? result.impact ?? 'passing';
  return (
    <ExpandableCard
      initiallyCollapsed
      isCardHeaderClickable
      customCardWrapperClassName={classNames(styles.card, styles[level])}
      renderTitle={() => (
        <>
          <Icon name={signs[level]} size="sm" ariaLabel="" />
          <h2>{wordsOfRule(result, texts).help}</h2>
        </>
      )}
      titleContentRight={<span className={styles.level}>{text(`filter.${level}`)}</span>}
      content={<RuleDetails result={result} isFound={level !== 'passing' && level !== 'inapplicable'} />}
    />
  );
}

/**
 * The table of elements appears only for a rule that found something, and the link is worded
 * accordingly. Sentences can serve as keys because advice drops repeated ones.
 */
function RuleDetails({ result, isFound }: { result: RuleResult; isFound: boolean }) {
  const text = useText('accessibility');
  const texts = useRuleTexts();
  // An empty address fails the test for "https:" below, so a rule without help gets no link.
  const { nodes = [], helpUrl = '' } = result;
  return (
    <div className={styles.details}>
      <p>{wordsOfRule(result, texts).description}</p>
      {isFound && nodes.length > 0 && (
        <table>
          <thead>
            <tr>
              <th>{text('details.change')}</th>
              <th>{text('details.place')}</th>
            </tr>
          </thead>
          <tbody>
            {nodes.map((node, at) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a report does not change
              <tr key={at}>
                <td>
                  {advice(node, texts).map(sentence => (
                    <p key={sentence}>{sentence}</p>
                  ))}
                </td>
                <td>
                  <code>{node.html}</code>
                </td>
              </tr>
            ))}
          </tbody>
        </table>
      )}
      {/^https:/i.test(helpUrl) && (
        <a href={helpUrl} target="_blank" rel="noopener noreferrer">
          {text(isFound ? 'details.help' : 'details.more')}
          <Icon name="launch" size="xs" ariaLabel="" />
        </a>
      )}
    </div>
  );
}
