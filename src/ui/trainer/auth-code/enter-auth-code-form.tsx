import { useEffect, useRef, useState } from 'react';
import { isStepWithFind, type StepIndex } from '../../../model/steps/index.ts';
import {
  addEnterAuthCodeStep,
  cancelEnterAuthCodeStep,
  editEnterAuthCodeStep,
  saveEnterAuthStep,
} from '../../../trainer/store/actions/auth-codes.ts';
import { getStep, hasOneTimeCodes, isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { SelectionPhase } from '../../../trainer/store/slices/selections.ts';
import { PrimaryButton } from '../../kit/buttons.tsx';
import { EmptyStatePanel } from '../../kit/empty-states.tsx';
import { Icon } from '../../kit/icon.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { FindConfigurationForm } from '../find/find-configuration-form.tsx';
import { formScreen } from '../forms/form-screen.tsx';
import { CancelPanel, StepChoice } from '../forms/step-choice.tsx';
import { missingElement, sentenceOfItem } from '../forms/step-sentence.ts';
import { InvalidTargetPanel } from '../forms/target-prompts.tsx';
import { isTextFieldTarget } from '../forms/text-field-target.ts';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { SessionSettings } from '../variables/session-settings.tsx';

const pickField = (stepIndex: StepIndex | undefined) =>
  stepIndex ? editEnterAuthCodeStep(stepIndex) : addEnterAuthCodeStep(true);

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

  const hadCodes = useRef(hasCodes);
  useEffect(() => {
    // Other credentials have been chosen for the session: the step goes on.
    if (hasCodes && !hadCodes.current) dispatch(pickField(stepIndex));
    hadCodes.current = hasCodes;
  }, [hasCodes, stepIndex, dispatch]);

  if (!hasCodes) return <AuthCodeNoCredentialsPanel />;
  if (isRefused) {
    const retry = () => {
      setRefused(false);
      dispatch(pickField(stepIndex));
    };
    return (
      <InvalidTargetPanel input="text" onRetry={retry} onCancel={() => dispatch(cancelEnterAuthCodeStep())} />
    );
  }
  if (phase === SelectionPhase.INTENT) return <FindConfigurationForm cancelText={text('button.skip')} />;
  return <AuthCodeSelectTargetPanel isMobile={isMobile} />;
}

/** The codes belong to a log-in, which is chosen in another window: the step goes on from there. */
function AuthCodeNoCredentialsPanel() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const [isChoosing, setChoosing] = useState(false);
  if (isChoosing) return <SessionSettings onClose={() => setChoosing(false)} />;
  return (
    <CancelPanel onCancel={() => dispatch(cancelEnterAuthCodeStep())}>
      <EmptyStatePanel
        illustration={<Icon name="one_time_code" size="lg" ariaLabel="" />}
        title={text('trainer.mfa.authcode.nocredentials')}
        description={text('trainer.mfa.authcode.nocredentials.description')}
        primaryAction={
          <PrimaryButton label={text('variables:view.configuration')} onClick={() => setChoosing(true)} />
        }
      />
    </CancelPanel>
  );
}

function AuthCodeSelectTargetPanel({ isMobile }: { isMobile: boolean }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const step = useAppSelector(state => getStep(state, stepIndex));
  return (
    <StepChoice
      title={text('trainer.add.auth.code')}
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
