import { useRef } from 'react';
import { useController, useForm, useWatch } from 'react-hook-form';
import type { AccessibilityCheckStep } from '../../../model/steps/index.ts';
import { ACCESSIBILITY_CHECKS } from '../../../trainer/store/account-features.ts';
import {
  cancelAccessibilityCheckStep,
  saveAccessibilityCheckStep,
} from '../../../trainer/store/actions/accessibility.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { FieldNote, invalid } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { ToggleSwitch } from '../../kit/toggles.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { ElementField } from '../forms/element-field.tsx';
import { ElementStepForm } from '../forms/element-step-form.tsx';
import fields from '../forms/fields.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { Advanced, Help } from '../forms/form-section.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { missingElement } from '../forms/step-sentence.ts';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { useMissingFeature } from '../forms/use-missing-features.ts';
import { usePickedTargetIn } from '../forms/use-picked-target.ts';
import { ValueSelect } from '../forms/value-select.tsx';
import {
  type CheckValues,
  editedConfig,
  ruleChoices,
  scopes,
  severities,
  startingCheckValues,
  validateCheck,
} from './check-values.ts';

const scopeOf = (step: AccessibilityCheckStep | undefined): CheckValues['scope'] => {
  if (step?.findDescriptor) return 'element';
  return !step || step.checkConfig?.runInMainFrame ? 'page' : 'frame';
};

function AccessibilityCheckForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const current = useAppSelector(state => getStep(state, stepIndex)) as AccessibilityCheckStep | undefined;
  const step = useRef(current).current;
  const opened = useRef(startingCheckValues(step && (step.checkConfig ?? {}), scopeOf(step))).current;
  const missing = useMissingFeature(ACCESSIBILITY_CHECKS.id);
  const form = useForm<CheckValues>({
    defaultValues: opened as never,
    resolver: resolverOf<CheckValues>(values => ({
      ...validateCheck(values),
      ...(values.scope === 'element' &&
        !findOf(values) && { target: invalid('trainer:accessibility.element.required') }),
    })),
    mode: 'onTouched',
  });
  usePickedTargetIn(form, 'target');
  const { scope, target, ruleChoice } = useWatch({ control: form.control }) as CheckValues;

  const findOf = ({ target: picked }: CheckValues): SelectionTarget | undefined =>
    picked ?? (step?.findDescriptor ? { ...step } : undefined);
  const settingsOf = (values: CheckValues) => {
    const { findDescriptor, findOptions, selectorSearchResult, contextInfo } = findOf(values) ?? {};
    const element = {
      findDescriptor: findDescriptor ?? missingElement,
      findOptions,
      selectorSearchResult,
      contextInfo,
    };
    return {
      ...editedConfig(step, opened, values),
      ...(values.scope === 'element' && element),
    };
  };
  const choices = (name: string, values: readonly string[]) =>
    values.map(value => ({ value, label: text(`accessibility.${name}.${value}`) }));
  return (
    <ElementStepForm
      form={form}
      title={text('trainer.add.accessibility')}
      toItem={values => ({ listener: 'accessibility-check', ...settingsOf(values) })}
      disabled={missing !== undefined}
      handleCancel={() => dispatch(cancelAccessibilityCheckStep())}
      onSubmit={values => dispatch(saveAccessibilityCheckStep(settingsOf(values), stepIndex))}
    >
      {missing && <FieldNote kind="warning">{missing}</FieldNote>}
      <ValueSelect name="scope" label={text('accessibility.scope')} options={choices('scope', scopes)} />
      {scope === 'element' && (
        <ElementField name="target" findDescriptor={target?.findDescriptor ?? step?.findDescriptor} />
      )}
      <ValueSelect
        name="severity"
        label={text('accessibility.severity')}
        options={choices('severity', severities)}
      />
      <Advanced isUsed={opened.ruleChoice !== 'all' || Boolean(opened.disabledRules || opened.bypassCors)}>
        <div className={fields.group}>
          <ValueSelect
            name="ruleChoice"
            label={text('accessibility.rules')}
            options={choices('rules', ruleChoices)}
          />
          {ruleChoice !== 'all' && (
            <ListField
              name={ruleChoice}
              ariaLabel={text(`accessibility.rules.${ruleChoice}`)}
              placeholder={ruleChoice === 'tags' ? 'wcag2a, wcag2aa' : 'image-alt, label'}
            />
          )}
        </div>
        <ListField name="disabledRules" label={text('accessibility.disabled')} placeholder="region" />
        <ListField
          name="disabledRulesOnIframes"
          label={text('accessibility.disabled.frames')}
          placeholder="bypass"
        />
        <OtherSitesSwitch />
      </Advanced>
    </ElementStepForm>
  );
}

interface ListFieldProps {
  name: keyof CheckValues;
  label?: string;
  ariaLabel?: string;
  placeholder: string;
}

/** Names with commas between them. */
const ListField = (field: ListFieldProps) => <FormField _component="textarea" rows={2} {...field} />;

/** Else the frames of a page count only if they come from its own site. */
function OtherSitesSwitch() {
  const text = useText('trainer');
  const { field } = useController<CheckValues, 'bypassCors'>({ name: 'bypassCors' });
  return (
    <div className={fields.switch}>
      <ToggleSwitch
        label={text('accessibility.other.sites')}
        checked={field.value}
        onChange={field.onChange}
      />
      <Help>{text('accessibility.other.sites.help')}</Help>
    </div>
  );
}

export default formScreen(AccessibilityCheckForm, cancelAccessibilityCheckStep, 'accessibility.escape');
