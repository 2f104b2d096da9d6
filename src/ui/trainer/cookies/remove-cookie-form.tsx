import { zodResolver } from '@hookform/resolvers/zod';
import { useForm } from 'react-hook-form';
import { z } from 'zod';
import type { RemoveCookieStep } from '../../../model/steps/index.ts';
import { cancelRemoveCookieStep, saveRemoveCookieStep } from '../../../trainer/store/actions/cookies.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { formScreen } from '../forms/form-screen.tsx';
import { Help } from '../forms/form-section.tsx';
import { PatternField } from '../forms/pattern-field.tsx';
import { StepForm } from '../forms/step-form.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { GAP } from '../steps/sentence-parts.ts';

const schema = z.object({
  cookieName: z.string().min(1, 'trainer:trainer.cookies.set.errors.cookie.name.required'),
});

function RemoveCookieForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const step = useAppSelector(state => getStep(state, stepIndex)) as RemoveCookieStep | undefined;
  const name = step?.cookie?.name ?? '';
  const form = useForm({ defaultValues: { cookieName: name }, resolver: zodResolver(schema) });
  return (
    <StepForm
      form={form}
      title={text('trainer.add.cookie.remove')}
      toItem={({ cookieName }) => ({ listener: 'remove-cookie', cookie: { name: cookieName || GAP } })}
      handleCancel={() => dispatch(cancelRemoveCookieStep())}
      onSubmit={({ cookieName }) => dispatch(saveRemoveCookieStep({ name: cookieName }, stepIndex))}
    >
      <PatternField
        name="cookieName"
        label={
          <>
            {text('cookie.name')}&nbsp;
            <Help placement="bottom">{text('cookie.name.help')}</Help>
          </>
        }
        placeholder="language"
        autoFocus
      />
    </StepForm>
  );
}

export default formScreen(RemoveCookieForm, cancelRemoveCookieStep, 'cookie.escape');
