import { OverlayHighlightType } from '../../../mobile/shared/vocabulary.ts';
import { say } from '../../../model/page/index.ts';
import { variableValue } from '../../../model/steps/index.ts';
import {
  cancelUseVariableStep,
  selectTargetElementForVariable,
  selectTargetUrlForVariable,
} from '../../../trainer/store/actions/use-variables.ts';
import { isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { SelectionPhase } from '../../../trainer/store/slices/selections.ts';
import { useAppDispatch, useAppSelector, useIsEditInApp } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { FindConfigurationForm } from '../find/find-configuration-form.tsx';
import { formScreen } from '../forms/form-screen.tsx';
import { ChoiceGroup, ChoiceRow, StepChoice } from '../forms/step-choice.tsx';
import { InvalidTargetPanel, SelectTargetPrompt } from '../forms/target-prompts.tsx';
import { isTextFieldTarget } from '../forms/text-field-target.ts';
import { GAP } from '../steps/sentence-parts.ts';
import { SelectVariableForm } from './select-variable-form.tsx';

const pickTextField = () => selectTargetElementForVariable(OverlayHighlightType.TextFields);

function UseVariableFlow() {
  const dispatch = useAppDispatch();
  const { targetType, phase, target } = useAppSelector(state => state.selections);
  const cancel = () => dispatch(cancelUseVariableStep());
  if (targetType === 'variable') return <SelectVariableForm />;
  if (targetType !== 'element') return <UseVariableMenu />;
  if (phase === SelectionPhase.SELECTING) return <SelectTargetPrompt input="variable" onCancel={cancel} />;
  if (isTextFieldTarget(target)) {
    return phase === SelectionPhase.INTENT ? (
      <FindConfigurationForm />
    ) : (
      <SelectVariableForm target={target} />
    );
  }
  return <InvalidTargetPanel input="variable" onRetry={() => dispatch(pickTextField())} onCancel={cancel} />;
}

function UseVariableMenu() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const isMobile = useAppSelector(isMobileTrainingSession);
  const isInApp = useIsEditInApp();
  return (
    <StepChoice
      title={text('trainer.add.variable.use')}
      sentence={say`<b>Use</b> ${variableValue(GAP)}`}
      onCancel={() => dispatch(cancelUseVariableStep())}
    >
      <ChoiceGroup heading={text('use.variable.for')}>
        <ChoiceRow
          icon="edit"
          label={text('trainer.variables.use.input')}
          description={text(isInApp ? 'condition.needs.page' : 'use.variable.input.description')}
          disabled={isInApp}
          onClick={() => dispatch(pickTextField())}
        />
        {!isMobile && (
          <ChoiceRow
            icon="browser"
            label={text('trainer.variables.use.url')}
            description={text('use.variable.url.description')}
            onClick={() => dispatch(selectTargetUrlForVariable())}
          />
        )}
      </ChoiceGroup>
    </StepChoice>
  );
}

export default formScreen(UseVariableFlow, cancelUseVariableStep, 'use.variable.escape');
