import { useRef } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import type { SetCookieStep } from '../../../model/steps/index.ts';
import { cancelSetCookieStep, saveSetCookieStep } from '../../../trainer/store/actions/cookies.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { Help } from '../forms/form-section.tsx';
import { PatternField } from '../forms/pattern-field.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { GAP } from '../steps/sentence-parts.ts';
import {
  editedCookie,
  type SetCookieValues,
  sameSites,
  startingCookieValues,
  validateSetCookieForm,
} from './set-cookie-values.ts';

function SetCookieFormContainer() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const step = useAppSelector(state => getStep(state, stepIndex)) as SetCookieStep | undefined;
  const stored = useRef(step?.cookie).current;
  const nameOf = (value: string) => text(`cookie.same.site.${value || 'unset'}`, { defaultValue: value });
  const opened = useRef(startingCookieValues(stored, nameOf)).current;
  const form = useForm<SetCookieValues>({
    defaultValues: opened as never,
    resolver: resolverOf<SetCookieValues>(validateSetCookieForm),
    mode: 'onTouched',
  });
  const isAdvanced = useWatch({ control: form.control, name: 'setAdvancedOptions' });
  return (
    <StepForm
      form={form}
      title={text('trainer.add.cookie.set')}
      toItem={values => ({
        listener: 'set-cookie',
        cookie: editedCookie(stored, opened, {
          ...values,
          cookieName: values.cookieName || GAP,
          cookieValue: values.cookieValue || GAP,
        }),
      })}
      handleCancel={() => dispatch(cancelSetCookieStep())}
      onSubmit={values => dispatch(saveSetCookieStep(editedCookie(stored, opened, values), stepIndex))}
    >
      <PatternField name="cookieName" label={text('cookie.name')} placeholder="language" autoFocus />
      <PatternField name="cookieValue" label={text('cookie.value')} placeholder="en" />
      <FormField _component="checkbox" name="setAdvancedOptions">
        {text('cookie.advanced')}
      </FormField>
      {isAdvanced && <AdvancedOptions nameOf={nameOf} />}
    </StepForm>
  );
}

function AdvancedOptions({ nameOf }: { nameOf: (sameSite: string) => string }) {
  const text = useText('trainer');
  return (
    <>
      <PatternField name="url" label={text('cookie.url')} placeholder="https://shop.example" />
      <div className={fields.pair}>
        <PatternField name="domain" label={text('cookie.domain')} placeholder=".shop.example" />
        <PatternField name="path" label={text('cookie.path')} placeholder="/" />
      </div>
      <FormField
        name="expiry"
        type="datetime-local"
        label={
          <>
            {text('cookie.expiry')} <Help>{text('cookie.expiry.help')}</Help>
          </>
        }
      />
      <FormField
        _component="select"
        name="same_site"
        label={text('cookie.same.site')}
        placeholder={nameOf('')}
        data={['', ...sameSites].map(value => ({ value, label: nameOf(value) }))}
      />
      <div className={fields.choices}>
        <FormField _component="checkbox" name="secure">
          {text('cookie.secure')}
        </FormField>
        <FormField _component="checkbox" name="http_only">
          {text('cookie.http.only')}
        </FormField>
      </div>
    </>
  );
}

export default formScreen(SetCookieFormContainer, cancelSetCookieStep, 'cookie.escape');
