import { useRef } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { isEmailFindDescriptor, say } from '../../../model/page/index.ts';
import {
  claimPhrase,
  comparisonPhrase,
  deepCopy,
  findPhrase,
  sentenceOfStep,
  type TrainerStep,
} from '../../../model/steps/index.ts';
import {
  cancelEditEmailSelector,
  navigateToRootAndDispatchOpenEmailActions,
  saveEditEmailSelector,
} from '../../../trainer/store/actions/emails.ts';
import { getAssertionCreationPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import { setSelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { ConversationalRow } from '../../kit/conversational-row.tsx';
import { FieldNote } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { formatMoment } from '../../shell/texts/dates.ts';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { PatternField } from '../forms/pattern-field.tsx';
import { Readout } from '../forms/readout.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { sentenceOfItem } from '../forms/step-sentence.ts';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { GAP } from '../steps/sentence-parts.ts';
import {
  EMAIL_COMPARATORS,
  EMAIL_CRITERIA,
  type EmailCriteria,
  type EmailCriterion,
  isForPermanentMailbox,
  lookbackOf,
  readEmailCriteria,
  TIME_UNITS,
  validateEmailCriteria,
  writeEmailCriteria,
} from './email-criteria.ts';

/** Which mail a step opens or checks. A new step comes here from the inbox, with the mail that was chosen there. */
function EmailSelectorForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex() ?? [];
  const step = useAppSelector(state => getStep(state, stepIndex)) as
    | (TrainerStep & { findDescriptor?: unknown })
    | undefined;
  const { formType, findDescriptor, assertionTarget, emailUrl, receivedTime } = useAppSelector(
    state => state.emails.emailSelectorFormState,
  );
  const isEditing = formType === 'editing';
  const given = isEditing ? step?.findDescriptor : findDescriptor;
  const find = isEmailFindDescriptor(given) ? given : undefined;
  const form = useForm<EmailCriteria>({
    defaultValues: useRef(readEmailCriteria(find, !isEditing)).current,
    resolver: resolverOf(validateEmailCriteria),
    mode: 'onTouched',
  });
  const written = writeEmailCriteria(given, useWatch({ control: form.control }) as EmailCriteria);
  const phrase = findPhrase({ findDescriptor: written });
  const edited = step && Object.assign(deepCopy(step), { findDescriptor: written });

  const save = () => {
    if (isEditing) return dispatch(saveEditEmailSelector(edited!, stepIndex));
    if (formType === 'creating-assertion') {
      dispatch(setSelectionTarget({ ...assertionTarget, findDescriptor: written }));
      dispatch(trainerNavigation(getAssertionCreationPath()));
      return undefined;
    }
    return dispatch(
      navigateToRootAndDispatchOpenEmailActions({
        action: 'record',
        listener: 'open-email',
        url: emailUrl,
        findDescriptor: written,
        tabUuid: crypto.randomUUID(),
      }),
    );
  };

  const sentences = {
    editing: edited && sentenceOfStep(edited),
    'creating-assertion': claimPhrase({}, comparisonPhrase(say`${GAP} of ${phrase}`, 'equals', GAP)),
    'creating-open-email': sentenceOfItem({ listener: 'open-email', findDescriptor: written }),
  };
  return (
    <StepForm
      form={form}
      title={text('trainer.add.emails')}
      sentence={sentences[formType ?? 'editing']}
      saveComponent={text(formType === 'creating-assertion' ? 'common:button.next' : 'common:button.ok')}
      handleCancel={() => dispatch(cancelEditEmailSelector())}
      onSubmit={save}
    >
      <p className={fields.help}>{text('email.criteria.help')}</p>
      {EMAIL_CRITERIA.map(name => (
        <CriterionField key={name} name={name} />
      ))}
      {isForPermanentMailbox(find) && (
        <>
          <Readout label={text('email.to')} value={find!.emailSelector.to_received!} />
          <LookbackField receivedTime={receivedTime} />
        </>
      )}
    </StepForm>
  );
}

function CriterionField({ name }: { name: EmailCriterion }) {
  const text = useText('trainer');
  const isUsed = useWatch<EmailCriteria>({ name });
  return (
    <div>
      <FormField _component="checkbox" name={name}>
        {text(`form.property.${name}`)}
      </FormField>
      {isUsed && (
        <div className={fields.pair}>
          <FormField
            _component="select"
            name={`${name}_comparator`}
            ariaLabel={text('assertion.comparison')}
            data={EMAIL_COMPARATORS.map(({ value }) => ({ value, label: text(`assertion.type.${value}`) }))}
          />
          <PatternField name={`${name}_value`} ariaLabel={text(`form.property.${name}`)} />
        </div>
      )}
    </div>
  );
}

/** Older mails don't count, be it the very one that the step is made from. */
function LookbackField({ receivedTime }: { receivedTime: number | undefined }) {
  const text = useText('trainer');
  const lookbackMs = lookbackOf(useWatch<EmailCriteria>() as EmailCriteria);
  const clockAheadMs = useAppSelector(state => state.emails.clockAheadMs);
  const isTooOld =
    Boolean(receivedTime && lookbackMs) && receivedTime! < Date.now() - clockAheadMs - lookbackMs!;
  const options = TIME_UNITS.map(value => ({ value, label: text(`email.lookback.${value}`) }));
  return (
    <div>
      <ConversationalRow
        parts={[
          { type: 'fixed', value: text('email.lookback.before') },
          { type: 'input', name: 'lookback_time_value', ariaLabel: text('email.lookback') },
          { type: 'select', name: 'lookback_time_unit', options, ariaLabel: text('email.lookback.unit') },
          { type: 'fixed', value: text('email.lookback.after') },
        ]}
      />
      <div role="status">
        {isTooOld && (
          <FieldNote kind="warning">
            {text('email.lookback.older', { time: formatMoment(receivedTime!) })}
          </FieldNote>
        )}
      </div>
    </div>
  );
}

export default formScreen(EmailSelectorForm, cancelEditEmailSelector, 'email.escape');
