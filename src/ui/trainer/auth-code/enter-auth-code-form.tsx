import { useEffect, useRef, useState } from 'react';
import { isStepWithFind } from '../../../model/steps/index.ts';
import {
  addEnterAuthCodeStep,
  cancelEnterAuthCodeStep,
  editEnterAuthCodeStep,
  saveEnterAuthStep,
} from '../../../trainer/store/actions/auth-codes.ts';
import { sendToHelpDocs } from '../../../trainer/store/actions/web-application.ts';
import { getStep, hasOneTimeCodes, isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { SelectionPhase } from '../../../trainer/store/slices/selections.ts';
import { PrimaryButton } from '../../kit/buttons.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { FindConfigurationForm } from '../find/find-configuration-form.tsx';
import { formScreen } from '../forms/form-screen.tsx';
import { StepChoice, TitledCancelPanel } from '../forms/step-choice.tsx';
import { missingElement, sentenceOfItem } from '../forms/step-sentence.ts';
import { InvalidTargetPanel } from '../forms/target-prompts.tsx';
import { isTextFieldTarget } from '../forms/text-field-target.ts';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';

/** As soon as the user has picked a field, the code goes into it and the step stands. */
function EnterAuthCodeForm() {
  const text = useText('common');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const hasCodes = useAppSelector(hasOneTimeCodes);
  const isMobile = useAppSelector(isMobileTrainingSession);
  const { phase, target } = useAppSelector(state => state.selections);
  const [isRefused, setRefused] = useState(false);
  // What was picked for another form is not meant.
  const hasAsked = useRef(false);

  useEffect(() => {
    if (phase === SelectionPhase.SELECTING) hasAsked.current = true;
    const isPicked = phase === SelectionPhase.REVIEW || phase === SelectionPhase.INTENT;
    if (!hasCodes || !hasAsked.current || !isPicked || !target.findDescriptor) return;
    // Which of several is meant is no question where none of them takes a code.
    if (!isMobile && !isTextFieldTarget(target)) setRefused(true);
    else if (phase === SelectionPhase.REVIEW) dispatch(saveEnterAuthStep(stepIndex, target));
  }, [phase, target, isMobile, hasCodes, stepIndex, dispatch]);

  if (!hasCodes) return <AuthCodeNoCredentialsPanel />;
  if (isRefused) {
    const retry = () => {
      setRefused(false);
      dispatch(stepIndex ? editEnterAuthCodeStep(stepIndex) : addEnterAuthCodeStep(true));
    };
    return (
      <InvalidTargetPanel input="text" onRetry={retry} onCancel={() => dispatch(cancelEnterAuthCodeStep())} />
    );
  }
  if (phase === SelectionPhase.INTENT) return <FindConfigurationForm cancelText={text('button.skip')} />;
  return <AuthCodeSelectTargetPanel isMobile={isMobile} />;
}

function AuthCodeNoCredentialsPanel() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  return (
    <TitledCancelPanel
      title={text('trainer.mfa.authcode.nocredentials')}
      cancelText={text('common:button.close')}
      onCancel={() => dispatch(cancelEnterAuthCodeStep())}
      action={
        <PrimaryButton
          fullWidth
          label={text('trainer.mfa.authcode.nocredentials.link.label')}
          onClick={() => dispatch(sendToHelpDocs('one-time-codes'))}
        />
      }
    >
      <p>{text('trainer.mfa.authcode.nocredentials.description')}</p>
    </TitledCancelPanel>
  );
}

function AuthCodeSelectTargetPanel({ isMobile }: { isMobile: boolean }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const step = useAppSelector(state => getStep(state, stepIndex));
  return (
    <StepChoice
      title={text('trainer.mfa.authcode.select')}
      sentence={sentenceOfItem({
        listener: 'enter_auth_code',
        findDescriptor: (isStepWithFind(step) && step.findDescriptor) || missingElement,
      })}
      onCancel={() => dispatch(cancelEnterAuthCodeStep())}
    >
      <p role="status">{text(`trainer.mfa.authcode.select${isMobile ? '.mobile' : ''}.description`)}</p>
    </StepChoice>
  );
}

export default formScreen(EnterAuthCodeForm, cancelEnterAuthCodeStep, 'auth.code.escape');
