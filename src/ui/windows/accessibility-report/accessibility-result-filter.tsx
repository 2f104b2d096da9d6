/*
 * Sorts the results into seven groups, each with a button that shows or hides it, and lists the
 * cards of the chosen ones. Violations are split by their impact; the other three kinds stay
 * whole. The order of the groups gives both the order of the buttons and that of the cards. Where
 * no card is left to show, a sentence tells why.
 */
import { useState } from 'react';
import { classNames } from '../../kit/attributes.ts';
import { Icon } from '../../kit/icon.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './accessibility-report.module.css';
import { AccessibilityRuleCard } from './accessibility-rule-card.tsx';
import { type Group, impacts, type RuleResult, signs } from './check-results.ts';

interface FilterProps {
  passes: RuleResult[];
  violations: RuleResult[];
  incomplete: RuleResult[];
  inapplicable: RuleResult[];
}

/** The results by what they mean, the gravest first. Shown is what is wrong, until somebody wants to see more. */
export function AccessibilityResultFilter({ passes, violations, incomplete, inapplicable }: FilterProps) {
  const text = useText('accessibility');
  const [chosen, setChosen] = useState<ReadonlySet<Group>>(new Set(impacts));
  const groups: [Group, RuleResult[]][] = [
    // A rule that somebody else has added may say nothing of its weight.
    ...impacts.map((impact): [Group, RuleResult[]] => [
      impact,
      violations.filter(rule => (rule.impact ?? 'minor') === impact),
    ]),
    ['incomplete', incomplete],
    ['passing', passes],
    ['inapplicable', inapplicable],
  ];
  // A chosen group without results drops out here, so an empty list can mean that nothing is
  // chosen or that nothing was found.
  const shown = groups.filter(([group, rules]) => chosen.has(group) && rules.length);
  const toggle = (group: Group) => {
    const next = new Set(chosen);
    // delete returns false for a group that was not in the set, which is then added. The work is
    // done on a copy, since React ignores a state that is still the same object.
    if (!next.delete(group)) next.add(group);
    setChosen(next);
  };
  // Called only when no card is shown.
  const nothing = () => {
    if (!chosen.size) return text('filter.none');
    // Praise needs both an empty list of violations and a pressed impact to which that applies.
    // With one critical violation and only "serious" pressed, there is merely nothing to show.
    if (violations.length || !impacts.some(impact => chosen.has(impact))) return text('filter.nothing');
    // Results that a person still has to look at are mentioned, so that the praise does not claim
    // too much.
    const left = incomplete.length ? ` ${text('filter.left', { count: incomplete.length })}` : '';
    return text('filter.clean') + left;
  };
  return (
    <>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset is for forms */}
      <div role="group" aria-label={text('filter.label')} className={styles.filter}>
        {groups.map(([group, rules]) => (
          <button
            key={group}
            type="button"
            aria-pressed={chosen.has(group)}
            className={classNames(
              (impacts as readonly string[]).includes(group) && styles.impact,
              styles[group],
            )}
            onClick={() => toggle(group)}
          >
            <Icon name={signs[group]} size="xs" ariaLabel="" />
            {text(`filter.${group}`)} <span>{rules.length}</span>
          </button>
        ))}
      </div>
      {shown.length ? (
        <ul className={styles.cards}>
          {shown.flatMap(([group, rules]) =>
            rules.map((result, at) => (
              <li key={`${group} ${result.id ?? at}`}>
                <AccessibilityRuleCard
                  result={result}
                  {...(group === 'incomplete' || group === 'inapplicable'
                    ? { typeOverride: group }
                    : { cardClassOverride: group })}
                />
              </li>
            )),
          )}
        </ul>
      ) : (
        <p className={styles.message}>{nothing()}</p>
      )}
    </>
  );
}
