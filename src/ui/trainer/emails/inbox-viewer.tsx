import { useEffect, useState } from 'react';
import type { ExecutionInput } from '../../../api/models/index.ts';
import { EmailSelectors } from '../../../find/selectors/index.ts';
import { literalText } from '../../../model/page/template/index.ts';
import {
  buildEmailSelectorPrototype,
  getEmailUrl,
  normalizeEmailAttributes,
  type ReceivedEmail,
} from '../../../model/steps/index.ts';
import type { Thunk } from '../../../trainer/store/action.ts';
import { closeInboxViewer, leaveInboxViewer } from '../../../trainer/store/actions/secondary-windows.ts';
import { getEmailStepCreatePath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import {
  backgroundRequestEmailsForMailbox,
  backgroundRequestPermanentMailboxes,
  backgroundRequestSessionEmails,
  EmailActionTypeNames,
  type EmailsState,
  type MailboxEmails,
} from '../../../trainer/store/slices/emails.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { formScreen } from '../forms/form-screen.tsx';
import { InboxView, timeOf } from './inbox-view.tsx';
import type { ChosenMailbox } from './mailbox-options.ts';
import { useMailboxes } from './use-mailboxes.ts';

type ChosenEmail = ReceivedEmail & Pick<ExecutionInput, 'received_time'>;

const refreshPeriodMs = 5_000;

const emailFind = (mail: ReceivedEmail, isPermanent: boolean) => {
  const said = Object.entries(buildEmailSelectorPrototype(mail, isPermanent, ['body_text']));
  const prototype = Object.fromEntries(
    said.map(([name, value]) => [name, typeof value === 'string' ? literalText(value) : value]),
  );
  const { uuid, ...selector } = new EmailSelectors().buildSelector(prototype);
  return { type: 'email', emailSelector: { ...selector, ...(uuid && { uuid }) } };
};

/** The form of the step's mail opens in the trainer window, and the inbox has done its work. */
const goOnToForm: Thunk = dispatch => {
  dispatch(trainerNavigation(getEmailStepCreatePath()));
  dispatch(closeInboxViewer());
};

const assertOnMail =
  (mail: ChosenEmail, isPermanent: boolean): Thunk =>
  dispatch => {
    const findDescriptor = emailFind(mail, isPermanent);
    const assertionTarget = {
      selectionType: 'email',
      listener: 'assert-email',
      availableAttrProps: normalizeEmailAttributes(mail),
      findDescriptor,
    };
    const receivedTime = timeOf(mail);
    dispatch({
      type: EmailActionTypeNames.RECORD_ASSERT_EMAIL,
      assertionTarget,
      findDescriptor,
      receivedTime,
    });
    dispatch(goOnToForm);
  };

const openMail =
  (mail: ChosenEmail, isPermanent: boolean): Thunk =>
  dispatch => {
    const findDescriptor = emailFind(mail, isPermanent);
    const emailUrl = getEmailUrl(mail);
    const receivedTime = timeOf(mail);
    dispatch({ type: EmailActionTypeNames.RECORD_OPEN_EMAIL, findDescriptor, emailUrl, receivedTime });
    dispatch(goOnToForm);
  };

function mailsOf(chosen: ChosenMailbox | undefined, emails: EmailsState): Partial<MailboxEmails> {
  if (!chosen) return {};
  if (chosen.kind === 'permanent') {
    return emails.receivedEmailsByPermanentMailboxId[chosen.mailbox.id ?? ''] ?? {};
  }
  return {
    ...(emails.receivedEmailsForVariableMailbox && { entity: emails.receivedEmailsForVariableMailbox }),
    fetching: emails.pollingForVariableMailbox,
    hasFailed: emails.hasVariableMailboxFailed,
  };
}

const requestMails = (mailbox: ChosenMailbox) =>
  mailbox.kind === 'permanent'
    ? backgroundRequestEmailsForMailbox(mailbox.mailbox)
    : backgroundRequestSessionEmails();

/** The mails that the test's mailboxes have received, in a window of their own. */
function InboxViewerContainer() {
  const dispatch = useAppDispatch();
  const emails = useAppSelector(state => state.emails);
  const mailboxes = useMailboxes();
  const [chosen, setChosen] = useState<ChosenMailbox>();
  const isPermanent = chosen?.kind === 'permanent';
  const { entity, fetching = false, hasFailed = false } = mailsOf(chosen, emails);
  const refresh = () => {
    if (chosen && !fetching) void dispatch(requestMails(chosen));
  };
  useEffect(() => {
    if (!chosen || fetching) return;
    const timer = setTimeout(() => void dispatch(requestMails(chosen)), refreshPeriodMs);
    return () => clearTimeout(timer);
  }, [dispatch, chosen, fetching]);

  return (
    <InboxView
      {...mailboxes}
      chosen={chosen}
      mails={entity as ExecutionInput[] | undefined}
      isLoading={fetching}
      hasFailed={hasFailed}
      onMailbox={mailbox => {
        void dispatch(backgroundRequestPermanentMailboxes());
        setChosen(mailbox);
        void dispatch(requestMails(mailbox));
      }}
      onRefresh={refresh}
      onAssert={mail => dispatch(assertOnMail(mail as ChosenEmail, isPermanent))}
      onOpen={mail => dispatch(openMail(mail as ChosenEmail, isPermanent))}
      onClose={() => dispatch(leaveInboxViewer())}
    />
  );
}

export default formScreen(
  InboxViewerContainer,
  leaveInboxViewer,
  'trainer.mailbox.inbox.viewer.container.cancel',
);
