import { useRef } from 'react';
import { cancelAssertionStep } from '../../../trainer/store/actions/assertions.ts';
import { SelectionPhase, type SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { formScreen } from '../forms/form-screen.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { AgainstWhat } from './against-what.tsx';
import { AssertionReviewForm } from './assertion-review-form.tsx';
import { CookieAssertionChooser } from './cookie-assertion-chooser.tsx';

/** What was picked stays for the form while something else is being picked, and when that is called off. */
function useLastTarget(): SelectionTarget | undefined {
  const target = useAppSelector(state => state.selections.target);
  const last = useRef<SelectionTarget>(undefined);
  if (target.listener || target.findDescriptor) last.current = target;
  return last.current;
}

function AssertionQuestions() {
  const isNew = useFlowStepIndex() === undefined;
  const phase = useAppSelector(state => state.selections.phase);
  const target = useLastTarget();
  if (phase === SelectionPhase.CHOOSE_COOKIE) return <CookieAssertionChooser />;
  if (target) return <AssertionReviewForm target={target} />;
  return isNew && <AgainstWhat />;
}

export default formScreen(AssertionQuestions, cancelAssertionStep, 'assertion.escape');
