/*
 * Edits what an HTTP step does with its answer: the assertions it must meet, the variables taken
 * from it and some advanced options, one tab for each. The values live in the surrounding form,
 * and this code needs that form's context. Each assertion or variable row watches the whole form,
 * looks up what its source and target lead to in the last answer, and hands the value to the
 * shared row fields. A changed row or a new answer is therefore judged again without any further
 * call.
 */
import { useController, useWatch } from 'react-hook-form';
import {
  DEFAULT_ASSERTION,
  getTargetPlaceholder,
  isTargetIgnored,
  type Option,
  RESPONSE_ASSERTION_SOURCES,
  RESPONSE_VARIABLE_SOURCES,
} from '../../../trainer/store/http-step-options.ts';
import { isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { ToggleSwitch } from '../../kit/toggles.tsx';
import { stringify } from '../../kit/values.ts';
import { useTrainingSessionTestType } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { CheckFields, type Verdict } from '../answers/check-row.tsx';
import { FailureChoice } from '../answers/failure-choice.tsx';
import { useOutcome } from '../answers/judge.ts';
import { RowList } from '../answers/row-list.tsx';
import { SideTabs } from '../answers/side-tabs.tsx';
import { VariableFields } from '../answers/variable-row.tsx';
import { Help } from '../forms/form-section.tsx';
import { PatternField } from '../forms/pattern-field.tsx';
import { useVariablesOfStep } from '../forms/variables-of-step.tsx';
import { isAnswer, isReadInPart, valueInAnswer, variableValue } from './answer-text.ts';
import styles from './request-editor.module.css';
import type { RequestValues } from './request-values.ts';

/**
 * The parent keeps the open tab; the panel passes the number and its changes through to the tabs.
 */
interface AnswerPanelProps {
  tab: number;
  onTab: (tab: number) => void;
}

/** What the step makes of the answer. */
export function AnswerPanel({ tab, onTab }: AnswerPanelProps) {
  const text = useText('trainer');
  return (
    <SideTabs
      side="right"
      {...{ tab, onTab }}
      headers={[
        { tabKey: 'Assertions', label: text('trainer.assertions') },
        { tabKey: 'Variables', label: text('trainer.variables') },
        { tabKey: 'Advanced', label: text('form.advanced') },
      ]}
    >
      <RowList
        name="assertions"
        label={text('trainer.assertions')}
        addLabel={text('answer.assertion.add')}
        removeLabel={text('answer.assertion.remove')}
        newRow={() => ({ ...DEFAULT_ASSERTION })}
        row={index => <ResponseAssertion index={index} />}
      />
      <RowList
        name="variables"
        label={text('trainer.variables')}
        addLabel={text('answer.variable.add')}
        removeLabel={text('answer.variable.remove')}
        newRow={() => ({ source: RESPONSE_VARIABLE_SOURCES[0], target: '', name: '', value: '' })}
        row={index => <ResponseVariable index={index} />}
        empty={<p className={styles.nothing}>{text('request.variables.empty')}</p>}
      />
      <Advanced />
    </SideTabs>
  );
}

/**
 * The placeholder depends on the chosen source and also serves as the accessible name, since the
 * field has no visible label. The form path extends that of the row, for example
 * "assertions.0.target".
 */
function Target({ name, source }: { name: string; source: Option | undefined }) {
  const text = useText('trainer');
  const placeholder = text(`answer.target.${getTargetPlaceholder(source)}`);
  return <PatternField name={`${name}.target`} ariaLabel={placeholder} placeholder={placeholder} />;
}

function ResponseAssertion({ index }: { index: number }) {
  const text = useText('trainer');
  // The whole form is watched because a verdict depends on the response as well as on the row.
  const values = useWatch() as RequestValues;
  const { usableVariablesAsMap } = useVariablesOfStep();
  const name = `assertions.${index}`;
  const row = values.assertions[index];
  const actual = row && valueInAnswer('assertions', values, index, usableVariablesAsMap);
  const outcome = useOutcome(row, actual, usableVariablesAsMap);
  // The form may have no row at this index, so the lines above must cope with undefined. The
  // return has to stay below the hooks, which React needs in the same order on each render.
  if (!row) return null;
  // The order of the checks matters: first whether the answer can be judged at all, then whether
  // there is an outcome, and only then what it is. An answer that was cut short may lack a value
  // that a run would find, so it must not be reported as a failure.
  const judge = (): Verdict => {
    if (!isAnswer(values.response) || isReadInPart(values, row.source?.value, actual))
      return { state: 'unknown', label: text('request.assertion.unavailable') };
    // "endless" is a truthy string and would count as passed if the next check came first. An
    // outcome that is still undefined takes the text for "pending".
    if (outcome === undefined || outcome === 'endless')
      return { state: 'unknown', label: text(`answer.assertion.${outcome ?? 'pending'}`) };
    if (outcome) return { state: 'passed', label: text('request.assertion.passes') };
    // If nothing was found, the reason names the target, or the label of the source where the
    // target is empty. Otherwise it shows the value: a check for 200 on an answer with status 201
    // gives 201 as the reason.
    return {
      state: 'failed',
      label: text('request.assertion.fails'),
      reason:
        actual === undefined
          ? text('request.assertion.nothing', { target: row.target || row.source?.label })
          : text('request.assertion.fails.because', { actual: stringify(actual) }),
    };
  };
  return (
    <CheckFields
      name={name}
      sources={RESPONSE_ASSERTION_SOURCES}
      target={!isTargetIgnored(row.source) && <Target name={name} source={row.source} />}
      verdict={judge()}
      actual={actual}
    />
  );
}

function ResponseVariable({ index }: { index: number }) {
  const text = useText('trainer');
  const values = useWatch() as RequestValues;
  const { usableVariablesAsMap } = useVariablesOfStep();
  const name = `variables.${index}`;
  const row = values.variables[index];
  if (!row) return null;
  const found = valueInAnswer('variables', values, index, usableVariablesAsMap);
  // Finding nothing only counts as missing if there is an answer and it is complete for this
  // source. In an answer that was cut, an undefined JSON value may lie beyond the cut, so no note
  // is shown; status and headers are judged even then.
  const isMissing =
    found === undefined && isAnswer(values.response) && !isReadInPart(values, row.source?.value, found);
  return (
    <VariableFields
      name={name}
      sources={RESPONSE_VARIABLE_SOURCES}
      target={!isTargetIgnored(row.source) && <Target name={name} source={row.source} />}
      value={variableValue(values, index, usableVariablesAsMap)}
      missing={isMissing && row.target ? text('request.nothing', { target: row.target }) : undefined}
    />
  );
}

function Advanced() {
  const text = useText('trainer');
  const isMobile = isMobileTrainingSession(useTrainingSessionTestType());
  // Called for mobile sessions too, although they get no switch, because a hook must not depend on
  // a condition.
  const { field } = useController({ name: 'advancedOptions.loadResponseCookies' });
  return (
    <div className={styles.advanced}>
      {!isMobile && (
        <div className={styles.cookies}>
          <ToggleSwitch label={text('request.cookies')} checked={field.value} onChange={field.onChange} />
          <Help placement="top">{text('request.cookies.help')}</Help>
        </div>
      )}
      <FailureChoice name="advancedOptions.onFailure" />
    </div>
  );
}
