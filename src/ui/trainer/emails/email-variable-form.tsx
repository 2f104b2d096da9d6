import { useForm } from 'react-hook-form';
import { addUserNamespace, VariableType } from '../../../model/page/index.ts';
import type { FlowItem, StepIndex } from '../../../model/steps/index.ts';
import { closeVariablesView } from '../../../trainer/store/actions/secondary-windows.ts';
import { generateEmailVariableAndSaveToSession } from '../../../trainer/store/actions/variables.ts';
import { getRootPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import { recordInsertedStep } from '../../../trainer/store/requests/recording.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import { VARIABLE_SOURCE_VORN_MAIL } from '../../../trainer/store/variables/variable-kinds.ts';
import { invalid } from '../../kit/form.tsx';
import { useAppDispatch, useNextStepIndex } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { MailboxSection } from '../create-variable/mailbox-section.tsx';
import { formScreen } from '../forms/form-screen.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { wrongVariableName } from '../forms/variable-name.ts';
import { VariableNameField } from '../forms/variable-name-field.tsx';
import { GAP } from '../steps/sentence-parts.ts';

interface EmailVariableValues {
  variableName: string;
}

const validate = ({ variableName }: EmailVariableValues) => ({
  variableName: variableName ? (wrongVariableName(variableName) ?? '') : invalid('required'),
});

const toVariable = (name: string, flowStepIndex: StepIndex): VariableRecord => ({
  flowStepIndex,
  humanizedName: name,
  name: addUserNamespace(name),
  value: '',
  variableType: VariableType.VORN_MAILBOX,
  source: VARIABLE_SOURCE_VORN_MAIL,
});

const toItem = (variable: VariableRecord): FlowItem => ({
  action: 'set-variable',
  listener: 'set-variable',
  variable,
});

/** Makes a mailbox in every run, and keeps its address as a variable. */
function EmailVariableForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const cursor = useNextStepIndex();
  const form = useForm<EmailVariableValues>({
    defaultValues: { variableName: '' },
    resolver: resolverOf(validate),
    mode: 'onTouched',
  });

  const save = async ({ variableName }: EmailVariableValues) => {
    const variable = toVariable(variableName, cursor);
    await dispatch(generateEmailVariableAndSaveToSession(variable));
    await dispatch(recordInsertedStep(toItem(variable), undefined, true));
    dispatch(closeVariablesView());
    dispatch(trainerNavigation(getRootPath()));
  };

  return (
    <StepForm
      form={form}
      title={text('trainer.add.email.create')}
      toItem={({ variableName }) => toItem(toVariable(variableName || GAP, cursor))}
      handleCancel={() => dispatch(closeVariablesView())}
      onSubmit={save}
    >
      <MailboxSection />
      <VariableNameField name="variableName" />
    </StepForm>
  );
}

export default formScreen(EmailVariableForm, closeVariablesView, 'mailbox.variable.escape');
