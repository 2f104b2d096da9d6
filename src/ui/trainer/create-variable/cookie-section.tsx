import { useEffect } from 'react';
import { useController, useFormContext } from 'react-hook-form';
import { useTranslation } from 'react-i18next';
import { textOf } from '../../../model/page/index.ts';
import { literalText } from '../../../model/page/template/index.ts';
import { COOKIE_ATTRIBUTES } from '../../../trainer/store/actions/assertions.ts';
import { backgroundGetCookiesForCreateVariable } from '../../../trainer/store/actions/variables.ts';
import { getPresentVariableState } from '../../../trainer/store/selectors.ts';
import type { PageCookie } from '../../../trainer/store/slices/selections.ts';
import { FieldError } from '../../kit/form.tsx';
import { SelectInput } from '../../kit/select-input.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { Readout } from '../forms/readout.tsx';
import type { VariableValues } from './variable-values.ts';

/** What a cookie of the page holds. */
export function CookieSection() {
  const text = useText('trainer');
  const { i18n } = useTranslation();
  const dispatch = useAppDispatch();
  const found: PageCookie[] = useAppSelector(state => getPresentVariableState(state).cookies) ?? [];
  const cookies = found.map(cookie => ({ ...cookie, name: literalText(cookie.name) }));
  const { control } = useFormContext<VariableValues>();
  const { field } = useController({ control, name: 'cookie' });
  useEffect(() => {
    void dispatch(backgroundGetCookiesForCreateVariable());
  }, [dispatch]);

  const options = cookies.map(cookie => ({ value: cookie.name, label: cookie.name, cookie }));
  const chosen: PageCookie | undefined =
    cookies.find(({ name }) => name === field.value?.name) ?? field.value;
  const show = (attribute: (typeof COOKIE_ATTRIBUTES)[number]): string => {
    const value = chosen?.[attribute];
    return attribute === 'expires' ? formatExpiry(value, i18n.language, text) : textOf(value);
  };
  return (
    <div className={fields.group}>
      <p className={fields.help}>{text('trainer.variable.set.cookies.choose')}</p>
      <div>
        <SelectInput
          id="cookie-select"
          label={text('trainer.variable.set.cookies.select.label')}
          options={options}
          value={chosen && { value: chosen.name, label: chosen.name }}
          ref={field.ref}
          onBlur={field.onBlur}
          onChange={option => field.onChange(option.cookie)}
        />
        <FieldError name="cookie" />
      </div>
      {chosen &&
        COOKIE_ATTRIBUTES.filter(attribute => chosen[attribute] !== undefined || attribute === 'expires').map(
          attribute => (
            <Readout key={attribute} label={text(`form.property.${attribute}`)} value={show(attribute)} />
          ),
        )}
    </div>
  );
}

/** Seconds since 1970; a cookie without them, or with -1, goes with the browser. */
function formatExpiry(seconds: unknown, language: string, text: (key: string) => string): string {
  if (typeof seconds !== 'number' || seconds < 0) return text('trainer.variable.set.cookies.expires.session');
  return new Date(seconds * 1000).toLocaleString(language, {
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    hour: 'numeric',
    minute: 'numeric',
  });
}
