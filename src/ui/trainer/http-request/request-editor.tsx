import { zodResolver } from '@hookform/resolvers/zod';
import { useCallback, useMemo, useState } from 'react';
import { useForm, useFormContext, useWatch } from 'react-hook-form';
import { canonicalizeVariablePatternsInObject, messageOf, RollbarUtil } from '../../../model/page/index.ts';
import { generateVisiblePreview, type TemplateVariables } from '../../../model/page/template/index.ts';
import type { FlowItem, SendHttpRequestStep } from '../../../model/steps/index.ts';
import {
  cancelRequestStep,
  saveRequestStep,
  sendRequest,
} from '../../../trainer/store/actions/http-steps.ts';
import { REQUEST_METHODS } from '../../../trainer/store/http-step-options.ts';
import { getStep, getVariables } from '../../../trainer/store/selectors.ts';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector, useNextStepIndex } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { PlusNote } from '../../variables/plus-note.tsx';
import type { CheckRow, VariableRow } from '../answers/row-values.ts';
import { EditorWindow } from '../forms/editor-window.tsx';
import { formScreen } from '../forms/form-screen.tsx';
import { PatternField } from '../forms/pattern-field.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { useVariablesOfStep } from '../forms/variables-of-step.tsx';
import { GAP } from '../steps/sentence-parts.ts';
import { AnswerPanel } from './answer-panel.tsx';
import { isAnswer, rowAt, textOfTrial, variableValue } from './answer-text.ts';
import styles from './request-editor.module.css';
import { RequestPanel } from './request-panel.tsx';
import { isUnfinished, requestRules } from './request-rules.ts';
import {
  isRequestChanged,
  type RequestValues,
  requestOf,
  requestStepParts,
  valuesOfRequestStep,
} from './request-values.ts';

const toItem = (values: RequestValues): FlowItem => {
  const { request, responseVariables = [], ...parts } = requestStepParts(values);
  return {
    action: 'send-http-request',
    listener: 'send-http-request',
    request: { ...request, url: isUnfinished(values.url) ? GAP : values.url },
    responseVariables: responseVariables.map(each => ({ ...each, name: each.name || GAP })),
    ...parts,
  };
};

/** The tabs of both sides. */
const RESPONSE = 1;
const VARIABLES = 1;

/** A request to a server, what came back when it was tried, and what the step checks and keeps of it. */
function HttpRequestEditor() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const cursor = useNextStepIndex();
  const variables = useAppSelector(getVariables);
  const { usableVariablesAsMap } = useVariablesOfStep();
  const step = useAppSelector(state => getStep(state, stepIndex)) as SendHttpRequestStep | undefined;
  const values = useMemo(() => valuesOfRequestStep(step), [step]);
  const form = useForm<RequestValues>({
    values,
    resetOptions: { keepDirtyValues: true },
    resolver: zodResolver(requestRules) as never,
    mode: 'onTouched',
  });
  const [isSending, setSending] = useState(false);
  const [left, setLeft] = useState(0);
  const [right, setRight] = useState(0);
  const [hasAnswerSide, setAnswerSide] = useState(step !== undefined);

  const showLeft = (tab: number) => {
    setLeft(tab);
    if (tab === RESPONSE) setAnswerSide(true);
  };

  const send = async () => {
    if (isSending || !(await form.trigger(['method', 'url'], { shouldFocus: true }))) return;
    setSending(true);
    setAnswerSide(true);
    form.setValue('response', '');
    for (const index of form.getValues('variables').keys()) form.setValue(`variables.${index}.value`, '');
    try {
      const request = canonicalizeVariablePatternsInObject(variables, requestOf(form.getValues()));
      form.setValue('response', textOfTrial(await dispatch(sendRequest(request, stepIndex))));
      showLeft(RESPONSE);
    } catch (error) {
      RollbarUtil.error('A request could not be tried', error);
      form.setValue('response', textOfTrial({ level: 'error', message: messageOf(error) }));
      showLeft(RESPONSE);
    } finally {
      setSending(false);
    }
  };

  /** A check of the value, or where variables are shown, one that keeps it. */
  const pick = useCallback(
    (path: string) => {
      setAnswerSide(true);
      const list = right === VARIABLES ? 'variables' : 'assertions';
      const rows: (CheckRow | VariableRow)[] = form.getValues(list);
      const row = rowAt(list, path, form.getValues('response'));
      const open = rows.findIndex(({ source, target }) => source?.value === 'json' && !target);
      const next = open < 0 ? [...rows, row] : rows.with(open, { ...rows[open], ...row });
      form.setValue(list, next as never, { shouldDirty: true });
    },
    [form, right],
  );

  const save = (edited: RequestValues) => {
    const variableRows = edited.variables.map((row, index) => ({
      ...row,
      value: variableValue(edited, index, usableVariablesAsMap),
    }));
    const parts = requestStepParts({ ...edited, variables: variableRows }, step);
    return dispatch(
      saveRequestStep(
        stepIndex ?? cursor,
        !stepIndex,
        canonicalizeVariablePatternsInObject(variables, parts.request),
        isAnswer(edited.response) ? JSON.parse(edited.response) : undefined,
        parts.responseAssertions,
        parts.responseVariables,
        parts.advancedOptions,
      ),
    );
  };

  return (
    <EditorWindow
      form={form}
      title={text('request.title')}
      toItem={toItem}
      hasChanges={() => isRequestChanged(form.getValues(), step)}
      isBusy={isSending}
      onTry={() => void send()}
      onSave={save}
      onInvalid={({ variables }) => variables && setRight(VARIABLES)}
      onCancel={() => dispatch(cancelRequestStep())}
    >
      <AddressBar isSending={isSending} variables={usableVariablesAsMap} />
      <div className={styles.halves}>
        <RequestPanel tab={left} onTab={showLeft} isSending={isSending} onPick={pick} />
        {hasAnswerSide && <AnswerPanel tab={right} onTab={setRight} />}
      </div>
    </EditorWindow>
  );
}

/** Where the request goes, and the button that tries it. */
function AddressBar({ isSending, variables }: { isSending: boolean; variables: TemplateVariables }) {
  const text = useText('trainer');
  const { setValue } = useFormContext<RequestValues>();
  const address = useWatch<RequestValues, 'url'>({ name: 'url' });
  return (
    <div className={styles.address}>
      <FormField
        _component="select"
        name="method"
        ariaLabel={text('request.method')}
        data={[...REQUEST_METHODS]}
      />
      <PatternField
        name="url"
        ariaLabel={text('request.url')}
        placeholder="https://"
        autoFocus
        onChange={value => setValue('url', withOneScheme(value), { shouldDirty: true })}
      />
      <SecondaryButton
        fullWidth
        type="submit"
        disabled={isSending}
        ariaLabel={text('request.send')}
        {...(isSending ? { startIcon: 'sync' } : { label: text('request.send') })}
      />
      <div className={styles.underAddress}>
        <PlusNote address={address} getValue={name => generateVisiblePreview(`{{@${name}}}`, variables)} />
      </div>
    </div>
  );
}

/** A whole address takes the place of the "https://" that the field begins with. */
const withOneScheme = (url: string): string => url.replace(/^https?:\/\/\s*(?=https?:\/\/)/i, '');

export default formScreen(HttpRequestEditor, cancelRequestStep, 'common:button.cancel');
