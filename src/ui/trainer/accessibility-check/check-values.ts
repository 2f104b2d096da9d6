import type { AccessibilityCheckConfig } from '../../../model/steps/script/index.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { invalid } from '../../kit/form.tsx';
import { overStored } from '../forms/over-stored.ts';

/** What is checked. */
export const scopes = ['page', 'frame', 'element'] as const;
/** Which rules count: all of them, those of some tags, or single ones. */
export const ruleChoices = ['all', 'tags', 'rules'] as const;
/** From this weight on a problem fails the test; without one the check only reports. */
export const severities = ['none', 'minor', 'moderate', 'serious', 'critical'] as const;

/** Lists are typed as one text. */
export interface CheckValues {
  scope: (typeof scopes)[number];
  target?: SelectionTarget | undefined;
  severity: string;
  ruleChoice: (typeof ruleChoices)[number];
  tags: string;
  rules: string;
  disabledRules: string;
  disabledRulesOnIframes: string;
  bypassCors: boolean;
}

type ListSetting = 'tags' | 'rules' | 'disabledRules' | 'disabledRulesOnIframes';

const shownList = (config: AccessibilityCheckConfig | undefined, name: ListSetting): string =>
  config?.[name]?.join(', ') ?? '';

const readList = (text: string): string[] => text.split(/[\s,]+/).filter(Boolean);

/** A new check, which has no configuration, is one that can fail. */
export function startingCheckValues(
  config: AccessibilityCheckConfig | undefined,
  scope: CheckValues['scope'],
): CheckValues {
  const list = (name: ListSetting) => shownList(config, name);
  return {
    scope,
    severity: config ? (config.failOn?.severity ?? 'none') : 'serious',
    // Single rules win over tags when a check runs.
    ruleChoice: config?.rules?.length ? 'rules' : config?.tags?.length ? 'tags' : 'all',
    tags: list('tags'),
    rules: list('rules'),
    disabledRules: list('disabledRules'),
    disabledRulesOnIframes: list('disabledRulesOnIframes'),
    bypassCors: config?.bypassCors ?? false,
  };
}

export function validateCheck(values: CheckValues): Partial<Record<keyof CheckValues, string>> {
  const { ruleChoice } = values;
  const isMissing = ruleChoice !== 'all' && !readList(values[ruleChoice]).length;
  return isMissing ? { [ruleChoice]: invalid('required') } : {};
}

function toConfig(values: CheckValues): AccessibilityCheckConfig {
  const { scope, severity, ruleChoice, bypassCors } = values;
  const list = (name: ListSetting) => {
    const entries = readList(values[name]);
    return entries.length > 0 && { [name]: entries };
  };
  return {
    ...(scope === 'page' && { runInMainFrame: true }),
    ...(severity !== 'none' && { failOn: { severity } }),
    ...(ruleChoice !== 'all' && list(ruleChoice)),
    ...list('disabledRules'),
    ...list('disabledRulesOnIframes'),
    ...(bypassCors && { bypassCors }),
  };
}

/** Of the step that the form was opened for, or of a new one. */
export const editedConfig = (
  step: { checkConfig?: AccessibilityCheckConfig | undefined } | undefined,
  opened: CheckValues,
  values: CheckValues,
): AccessibilityCheckConfig =>
  step ? overStored(step.checkConfig ?? {}, toConfig(opened), toConfig(values)) : toConfig(values);
