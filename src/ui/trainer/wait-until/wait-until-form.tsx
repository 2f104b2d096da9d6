import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { say } from '../../../model/page/index.ts';
import { cancelWaitUntilStep, saveWaitUntilStep } from '../../../trainer/store/actions/waits.ts';
import { isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { cancelSelection, SelectionPhase } from '../../../trainer/store/slices/selections.ts';
import { Loading } from '../../kit/loading.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { FindConfigurationForm } from '../find/find-configuration-form.tsx';
import { ElementField } from '../forms/element-field.tsx';
import fields from '../forms/fields.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { StepForm } from '../forms/step-form.tsx';
import { usePickedTarget } from '../forms/use-picked-target.ts';
import { GAP } from '../steps/sentence-parts.ts';

/** The user picks the element, and says what tells it apart and how long it may take. */
function WaitUntilForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const phase = useAppSelector(state => state.selections.phase);
  const isMobile = useAppSelector(isMobileTrainingSession);
  const target = usePickedTarget();
  const [isSaving, setSaving] = useState(false);
  const form = useForm();
  const isPicked = phase === SelectionPhase.INTENT || phase === SelectionPhase.REVIEW;
  if (target && (isPicked || isSaving)) {
    return (
      <>
        <div hidden={isSaving} className={fields.whole}>
          <FindConfigurationForm
            isWaiting
            cancelText={text('common:button.back')}
            onCancel={() => dispatch(cancelSelection())}
            onSubmit={async find => {
              setSaving(true);
              // A failure brings the form back as it was, with a word about it.
              await dispatch(saveWaitUntilStep(target, find)).finally(() => setSaving(false));
            }}
          />
        </div>
        {isSaving && (
          <div id="wait-until-form-loading">
            <Loading />
          </div>
        )}
      </>
    );
  }
  return (
    <StepForm
      form={form}
      title={text('trainer.add.wait.until')}
      sentence={say`<b>Assert</b> presence of ${GAP}`}
      saveComponent={text('trainer.wait.until.next')}
      disabled
      handleCancel={() => dispatch(cancelWaitUntilStep())}
      onSubmit={() => {}}
    >
      <p className={fields.help}>{text(`trainer.wait.until.message${isMobile ? '.mobile' : ''}`)}</p>
      <ElementField />
    </StepForm>
  );
}

export default formScreen(WaitUntilForm, cancelWaitUntilStep, 'trainer.wait.until.cancel');
