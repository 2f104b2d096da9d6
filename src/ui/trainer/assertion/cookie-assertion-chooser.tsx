import { useForm, useWatch } from 'react-hook-form';
import { cookiePhrase } from '../../../find/selectors/index.ts';
import { quoted, say } from '../../../model/page/index.ts';
import { claimPhrase, comparisonPhrase } from '../../../model/steps/index.ts';
import { assertOnCookie } from '../../../trainer/store/actions/assertions.ts';
import { cancelSelection, type PageCookie } from '../../../trainer/store/slices/selections.ts';
import { invalid } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import type { SelectOption } from '../../kit/types.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useConditionalWrap } from '../forms/conditional-wrap.ts';
import fields from '../forms/fields.module.css';
import { Readout } from '../forms/readout.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { GAP } from '../steps/sentence-parts.ts';

const shownParts = ['value', 'domain', 'path'] as const;

/** Which of the page's cookies the assertion is about. */
export function CookieAssertionChooser() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const { wrap, title } = useConditionalWrap();
  const cookies = useAppSelector(state => state.selections.cookies) ?? [];
  const form = useForm<{ cookieName: SelectOption | null }>({
    defaultValues: { cookieName: null },
    resolver: resolverOf(({ cookieName }) => ({ cookieName: cookieName ? '' : invalid('required') })),
  });
  const chosen = useWatch({ control: form.control, name: 'cookieName' });
  const cookie = chosen?.cookie as PageCookie | undefined;
  return (
    <StepForm
      form={form}
      title={title}
      sentence={claimPhrase(
        wrap,
        comparisonPhrase(
          say`${quoted('value')} of ${cookiePhrase({ name: cookie?.name ?? GAP })}`,
          'equals',
          GAP,
        ),
      )}
      handleCancel={() => dispatch(cancelSelection())}
      onSubmit={() => cookie && dispatch(assertOnCookie(cookie))}
    >
      {cookies.length ? (
        <FormField
          _component="select"
          name="cookieName"
          label={text('assertion.against.cookie')}
          placeholder={text('trainer.assert.against.cookie.placeholder')}
          data={cookies.map(each => ({
            value: `${each.name} ${each.domain} ${each.path}`,
            label: each.name,
            cookie: each,
          }))}
        />
      ) : (
        <p>{text('assertion.cookies.none')}</p>
      )}
      {cookie && (
        <div className={fields.group}>
          {shownParts.map(part => (
            <Readout
              key={part}
              label={text(`trainer.assert.against.cookie.${part}`)}
              value={cookie[part] ?? ''}
            />
          ))}
        </div>
      )}
    </StepForm>
  );
}
