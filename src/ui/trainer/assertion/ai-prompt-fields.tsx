import { AssertionConditionField, ExtractType } from '../../../model/steps/script/index.ts';
import { AI_ASSERTION_STEPS } from '../../../trainer/store/account-features.ts';
import type { ReplayResponse } from '../../../trainer/store/replay-response.ts';
import { runAiAssertion } from '../../../trainer/store/requests/ai.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { FieldNote } from '../../kit/form.tsx';
import { Icon } from '../../kit/icon.tsx';
import { TextField } from '../../kit/text-field.tsx';
import { useAppDispatch, useAppSelector, useTrainingSessionTestType } from '../../shell/store-hooks.ts';
import { RichText } from '../../shell/texts/rich-text.tsx';
import { type Text, useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { Help } from '../forms/form-section.tsx';
import { PatternField } from '../forms/pattern-field.tsx';
import { useMissingFeature } from '../forms/use-missing-features.ts';
import { tellIn } from '../steps/sentence-language.ts';
import { useLanguage } from '../steps/use-step-words.ts';
import styles from './ai-prompt.module.css';
import type { AssertionValues } from './assertion-values.ts';

function AiAssertionPromptHeader() {
  const text = useText('trainer');
  return (
    <h3 className={styles.header}>
      <Icon name="ai_stars_gradient" size="sm" ariaLabel="" />
      {text('trainer.assert.ai.prompt.title')} <Help>{text('trainer.assert.ai.prompt.title.info')}</Help>
    </h3>
  );
}

/** Without a verdict nobody knows whether it is true. */
function outcomeOf({ status, assertResult }: ReplayResponse): string {
  const outcome = String(status).toLowerCase();
  return outcome === 'failed' && assertResult?.success !== false ? 'undecided' : outcome;
}

/** How the test of the prompt stands. */
function AiAssertionTestStatus() {
  const text = useText('trainer');
  const outcome = useAppSelector(state => outcomeOf(state.replay.aiPromptTestResult));
  switch (outcome) {
    case 'running':
      return (
        <p role="status" className={styles.status}>
          <Icon name="spinner" size="sm" ariaLabel="" /> <b>{text('trainer.assert.ai.result.running')}</b>
        </p>
      );
    case 'passed':
      return (
        <p role="status" className={styles.status}>
          <Icon name="check_circle" size="sm" ariaLabel="" iconClassName={styles.good ?? ''} />{' '}
          <b>{text('trainer.assert.ai.result.passed')}</b>
        </p>
      );
    case 'failed':
    case 'undecided':
      return (
        <p role="status" className={styles.status}>
          <Icon name="error" size="sm" ariaLabel="" iconClassName={styles.bad ?? ''} />
          <span>
            <RichText
              namespace="trainer"
              textKey={`trainer.assert.ai.result.${outcome}`}
              components={{ 1: <b className={styles.bad} />, 2: <span className={fields.help} /> }}
            />
          </span>
        </p>
      );
    default:
      return null;
  }
}

const headings = ['Assertion Criteria', 'Assertion Analysis', 'Evaluation', 'Result'].map(
  name => `## ${name}`,
);
const [CRITERIA, ANALYSIS, EVALUATION, RESULT] = headings as [string, string, string, string];

/** The model answers in sections; people read on without their headings. */
function readableExplanation(explanation: string, text: Text): string {
  if (!headings.every(heading => explanation.includes(heading))) return explanation;
  return (
    text('trainer.assert.ai.explanation.prefix.criteria') +
    explanation
      .slice(explanation.indexOf(CRITERIA) + CRITERIA.length)
      .replace(ANALYSIS, () => text('trainer.assert.ai.explanation.prefix.analysis'))
      .replace(`\n\n${EVALUATION}`, '')
      .replace(`\n\n${RESULT}`, '')
  );
}

interface AiAssertionExplanationProps {
  currentPromptExplanation: string;
  status: string;
}

function AiAssertionExplanation({ currentPromptExplanation, status }: AiAssertionExplanationProps) {
  const text = useText('trainer');
  const explanation = readableExplanation(currentPromptExplanation, text);
  return (
    <div>
      <b>{text(`trainer.assert.ai.result.title.${status}`)}</b>
      <TextField
        id="ai-assertion-explanation-id"
        disabled
        multiline
        maxRows={100}
        value={explanation}
        ariaLabel={explanation.replaceAll('\n', ' ')}
        inputProps={{ readOnly: true }}
      />
    </div>
  );
}

interface AiPromptFieldsProps {
  values: AssertionValues;
  target: SelectionTarget;
}

/** A question to a model about the element or the page; it can be tried before it becomes a step. */
export function AiPromptFields({ values, target }: AiPromptFieldsProps) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const testType = useTrainingSessionTestType();
  const missing = useMissingFeature(AI_ASSERTION_STEPS.id);
  const result = useAppSelector(state => state.replay.aiPromptTestResult);
  const { logInfo, said } = result;
  const status = outcomeOf(result);
  const language = useLanguage();
  const { userPrompt, metaPrompt, criteria } = values;
  const run = () => {
    const assertion = {
      assertionType: AssertionConditionField.AIPrompt,
      extractionType: ExtractType.EXTRACT_PROMPT,
      selectionType: target.selectionType as never,
      aiPrompt: { userPrompt, metaPrompt, criteria: criteria ?? [] },
    };
    const { frameId, tabId } = target.contextInfo ?? {};
    // The failure of a trial stands in the result.
    dispatch(runAiAssertion(target.findDescriptor, assertion, testType, frameId, tabId)).catch(() => {});
  };
  return (
    <div className={fields.group}>
      <AiAssertionPromptHeader />
      <PatternField
        hasLines
        autoFocus
        name="userPrompt"
        minRows={3}
        ariaLabel={text('trainer.assert.ai.prompt.title')}
        placeholder={text('assertion.ai.placeholder')}
      />
      {missing && <FieldNote kind="help">{missing}</FieldNote>}
      <div className={styles.test}>
        <SecondaryButton
          startIcon="play"
          label={text('assertion.ai.test')}
          disabled={missing !== undefined || !userPrompt || status === 'running'}
          onClick={run}
        />
        <AiAssertionTestStatus />
      </div>
      {logInfo && status !== 'running' && (
        <AiAssertionExplanation
          currentPromptExplanation={said ? tellIn(language, said) : logInfo}
          status={status}
        />
      )}
    </div>
  );
}
