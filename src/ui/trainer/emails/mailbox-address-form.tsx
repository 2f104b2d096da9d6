import { useForm, useWatch } from 'react-hook-form';
import { OverlayHighlightType } from '../../../mobile/shared/vocabulary.ts';
import { quoted } from '../../../model/page/index.ts';
import { entrySentence, findPhrase, variableValue } from '../../../model/steps/index.ts';
import {
  cancelUseVariableStep,
  recordInsertPermanentAddressFlow,
  recordInsertVariableFlow,
  selectTargetElementForVariable,
} from '../../../trainer/store/actions/use-variables.ts';
import { SelectionPhase } from '../../../trainer/store/slices/selections.ts';
import { stringify } from '../../kit/values.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { FindConfigurationForm } from '../find/find-configuration-form.tsx';
import { formScreen } from '../forms/form-screen.tsx';
import { Readout } from '../forms/readout.tsx';
import { StepForm } from '../forms/step-form.tsx';
import { InvalidTargetPanel, SelectTargetPrompt } from '../forms/target-prompts.tsx';
import { isTextFieldTarget } from '../forms/text-field-target.ts';
import { GAP } from '../steps/sentence-parts.ts';
import { MailboxChooser } from './mailbox-chooser.tsx';
import type { ChosenMailbox } from './mailbox-options.ts';
import { useMailboxes } from './use-mailboxes.ts';

const addressOf = (chosen: ChosenMailbox | undefined): string => {
  if (chosen?.kind === 'permanent') return chosen.mailbox.email_address ?? '';
  return chosen?.kind === 'variable' ? stringify(chosen.variable.value) : '';
};

/** Types the address of a mailbox into a field of the page. */
function MailboxAddressForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const { permanentMailboxes, variableMailboxes } = useMailboxes();
  const { phase, target } = useAppSelector(state => state.selections);
  const form = useForm<{ mailbox?: ChosenMailbox }>({ defaultValues: {} });
  const chosen = useWatch({ control: form.control, name: 'mailbox' });
  const cancel = () => dispatch(cancelUseVariableStep());

  if (phase === SelectionPhase.SELECTING) return <SelectTargetPrompt input="email" onCancel={cancel} />;
  if (!isTextFieldTarget(target)) {
    const retry = () => dispatch(selectTargetElementForVariable(OverlayHighlightType.TextFields));
    return <InvalidTargetPanel input="email" onRetry={retry} onCancel={cancel} />;
  }

  if (phase === SelectionPhase.INTENT) return <FindConfigurationForm />;

  const save = () => {
    if (chosen?.kind === 'permanent') {
      dispatch(recordInsertPermanentAddressFlow(chosen.mailbox as never, target));
    } else if (chosen?.kind === 'variable') {
      const { name, humanizedName, value } = chosen.variable;
      dispatch(recordInsertVariableFlow({ name, humanizedName, value, action: 'insert' }, target));
    }
  };
  const words = {
    variable: chosen?.kind === 'variable' && variableValue(chosen.variable.humanizedName),
    permanent: quoted(addressOf(chosen)),
  };
  const entered = chosen ? words.variable || words.permanent : GAP;
  return (
    <StepForm
      form={form}
      title={text('trainer.add.email.use')}
      sentence={entrySentence(entered, findPhrase(target))}
      disabled={!chosen}
      handleCancel={cancel}
      onSubmit={save}
    >
      <MailboxChooser
        includeVariableMailboxes="separate"
        {...{ permanentMailboxes, variableMailboxes }}
        onChange={mailbox => form.setValue('mailbox', mailbox, { shouldDirty: true })}
      />
      {chosen && <Readout label={text('trainer.find.enter.preview')} value={addressOf(chosen)} />}
    </StepForm>
  );
}

export default formScreen(MailboxAddressForm, cancelUseVariableStep, 'common:button.cancel');
