import { allPages } from '../../api/client/index.ts';
import { getClockAheadMs } from '../../api/client/service-clock.ts';
import type { ExecutionInput, Mailbox } from '../../api/models/index.ts';
import { RollbarUtil } from '../../model/page/index.ts';
import { trainerPorts } from '../host/ports.ts';
import { type StoreAction, segmentEventPayload, type Thunk } from '../store/action.ts';
import { type OpenedEmail, openEmailInTab } from '../store/actions/emails.ts';
import { generateEmailVariableAndSaveToSession } from '../store/actions/variables.ts';
import { answer } from '../store/background-requests.ts';
import { getMailboxContextId, getPresentRecordingState, watchSession } from '../store/selectors.ts';
import {
  backgroundRequestEmailsForMailbox,
  backgroundRequestPermanentMailboxes,
  backgroundRequestSessionEmails,
  receiveEmailsForMailbox,
  receivePermanentMailboxes,
  receiveSessionEmails,
  requestEmailsForMailbox,
  requestGenerateEmail,
  requestPermanentMailboxes,
  requestSessionEmails,
  EmailActionTypeNames as Type,
} from '../store/slices/emails.ts';
import { saveVariableToSession, type VariableRecord } from '../store/slices/variables.ts';

async function receivedEmails(workspaceId: string, contextId: string): Promise<ExecutionInput[]> {
  const api = await trainerPorts().service.api();
  return allPages(
    cursor => api.executionInputs.queryExecutionInputs(workspaceId, contextId, undefined, cursor),
    page => page.execution_inputs,
  );
}

/** The mails of all mailboxes that the session has made. */
const fetchEmailsForVariableMailbox = (): Thunk<Promise<ExecutionInput[]>> => async (dispatch, getState) => {
  dispatch(requestSessionEmails());
  const state = getState();
  const contextId = getMailboxContextId(state);
  let emails: ExecutionInput[] | undefined;
  if (contextId) {
    try {
      emails = await receivedEmails(getPresentRecordingState(state).activeOrgId, contextId);
    } catch (error) {
      RollbarUtil.error('The emails of the session could not be fetched', error);
    }
  } else {
    RollbarUtil.warning('No session id found while polling for emails.');
    emails = [];
  }
  dispatch(receiveSessionEmails(emails));
  return emails ?? [];
};

const fetchPermanentMailboxes = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  dispatch(requestPermanentMailboxes());
  let mailboxes: Mailbox[] | undefined;
  try {
    const api = await trainerPorts().service.api();
    const { activeOrgId } = getPresentRecordingState(getState());
    const answer = await api.mailboxs.queryMailboxesInWorkspace(activeOrgId);
    mailboxes = (answer.mailboxes ?? []).filter(({ lifespan }) => lifespan === 'permanent');
  } catch (error) {
    RollbarUtil.error('The mailboxes of the workspace could not be fetched', error);
  }
  dispatch(receivePermanentMailboxes(mailboxes));
};

const fetchEmailsForMailbox =
  ({ mailbox }: { mailbox: Mailbox }): Thunk<Promise<void>> =>
  async dispatch => {
    const id = mailbox.id ?? '';
    dispatch(requestEmailsForMailbox(id));
    let emails: ExecutionInput[] | undefined;
    try {
      emails = await receivedEmails(mailbox.workspace_id ?? '', mailbox.context_id ?? id);
    } catch (error) {
      RollbarUtil.error('The emails of a mailbox could not be fetched', error);
    }
    dispatch(receiveEmailsForMailbox(id, emails, getClockAheadMs()));
  };

/** The address that the service gives becomes the value of the variable, in the given record too. */
export const generateEmailAddressVariableAndSaveToSession =
  (request: { variable: VariableRecord }): Thunk<Promise<string>> =>
  async (dispatch, getState) => {
    dispatch(requestGenerateEmail());
    const state = getState();
    const workspaceId = getPresentRecordingState(state).activeOrgId;
    const contextId = getMailboxContextId(state);
    const isSessionOpen = watchSession(getState);
    if (!workspaceId || !contextId) {
      const message = `Could not generate mailbox address because workspaceId or contextId was not found. workspaceId: ${workspaceId}, contextId: ${contextId}`;
      RollbarUtil.error(message);
      throw new Error(message);
    }
    try {
      const api = await trainerPorts().service.api();
      const mailbox = await api.mailboxs.createMailboxAddress({
        workspace_id: workspaceId,
        context_id: contextId,
      });
      const address = mailbox.email_address ?? '';
      request.variable.value = address;
      if (isSessionOpen()) dispatch(saveVariableToSession({ ...request.variable }));
      return address;
    } catch (error) {
      RollbarUtil.error('Error generating mailbox address', error);
      throw error;
    }
  };

/** Records the step together with the tab that the mail opens in. */
const recordOpenedEmail =
  (request: OpenedEmail): Thunk<Promise<StoreAction>> =>
  async () => {
    const { flowItem, flowItemIndex, isMobile } = request;
    await trainerPorts().testBrowser.recordStepWithOpenTabAction({
      flowItem,
      isMobile,
      ...(flowItemIndex && { flowItemIndex }),
    });
    return { type: Type.OPEN_EMAIL_IN_TAB, meta: segmentEventPayload('Razarevo Email Opened in Tab') };
  };

export function answerEmailRequests(): void {
  answer(generateEmailVariableAndSaveToSession, generateEmailAddressVariableAndSaveToSession);
  answer(backgroundRequestSessionEmails, fetchEmailsForVariableMailbox);
  answer(backgroundRequestPermanentMailboxes, fetchPermanentMailboxes);
  answer(backgroundRequestEmailsForMailbox, fetchEmailsForMailbox);
  answer(
    openEmailInTab,
    request => dispatch =>
      dispatch(recordOpenedEmail(request)).then(action => {
        dispatch(action);
        return action;
      }),
  );
}
