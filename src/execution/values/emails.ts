import { allPages } from '../../api/client/index.ts';
import { toServiceTime } from '../../api/client/service-clock.ts';
import { FindEmailStrategy } from '../../find/index.ts';
import { FindType, type NormalizedFindEmailDescriptor, type Phrase, say } from '../../model/page/index.ts';
import { getEmailUrl, type ReceivedEmail } from '../../model/steps/index.ts';
import type { OpenEmailDescriptor } from '../../model/steps/script/index.ts';
import { phraseOfWanted } from '../finding/phrases.ts';
import { impossible } from '../finding/reach.ts';
import { type ServiceSession, workspaceApi } from '../service-calls.ts';
import type { StepRun } from '../step-run.ts';

/** Mails are on their way for a while. */
const arrivalMs = 60_000;
const pollPeriodMs = 1_000;

/** What a step needs of its run to wait for a mail, in a browser or on a device. */
type MailRun = Pick<StepRun, 'value' | 'until'> & { session: ServiceSession };

const timeOf = (mail: ReceivedEmail): number =>
  'received_time' in mail ? new Date(mail.received_time as number).getTime() : Number.POSITIVE_INFINITY;

/** The newest mail that fits. The service keeps mails by the context of the mailbox that they came to. */
export async function findEmail(
  run: MailRun,
  find: Pick<NormalizedFindEmailDescriptor, 'selector' | 'configuration'>,
  patienceMs = arrivalMs,
): Promise<ReceivedEmail | undefined> {
  const { api, workspaceId } = workspaceApi(run.session, say`Received e-mails`);
  const selector = run.value(find.selector);
  const configuration = run.value(find.configuration);
  const recipient = (selector as Record<string, unknown>).to_received as string | undefined;
  const contextId = recipient
    ? await contextOf(recipient, run, api, workspaceId)
    : run.session.context.mailboxContextId;
  const lookbackMs = configuration?.externalEmailPreferences?.lookbackTimeMs;
  const begin = Date.now();
  return run.until(
    async () => {
      const received = await allPages(
        cursor => api.executionInputs.queryExecutionInputs(workspaceId, contextId, undefined, cursor),
        page => page.execution_inputs,
      );
      const since = lookbackMs === undefined ? 0 : toServiceTime(begin) - lookbackMs;
      // The last one that fits is taken, and services have orders of their own.
      const mails = (received as ReceivedEmail[])
        .filter(mail => timeOf(mail) >= since)
        .sort((one, other) => timeOf(one) - timeOf(other) || 0);
      return FindEmailStrategy.matchAll(
        { type: 'email', selector, ...(configuration && { configuration }) },
        mails,
      );
    },
    mail => mail !== undefined,
    patienceMs,
    pollPeriodMs,
  );
}

/** The mail with the address at which browsers show it, and how sentences name it. */
export async function findOpenableEmail(
  run: MailRun,
  { selector, configuration }: Pick<OpenEmailDescriptor, 'selector' | 'configuration'>,
): Promise<{ address: string; phrase: Phrase }> {
  const find = { selector, ...(configuration && { configuration }) };
  const mail = await findEmail(run, find);
  const phrase = phraseOfWanted({ findType: FindType.FIND_EMAIL, findTarget: find });
  if (!mail) throw impossible('open', phrase, say`it has not arrived`);
  const address = getEmailUrl(mail);
  if (!address) throw impossible('open', phrase, say`it has no content`);
  return { address, phrase };
}

async function contextOf(
  address: string,
  run: MailRun,
  api: ReturnType<typeof workspaceApi>['api'],
  workspaceId: string,
): Promise<string> {
  const { mailboxes } = await api.mailboxs.queryMailboxesInWorkspace(workspaceId);
  const mailbox = mailboxes?.find(({ email_address }) => email_address === address);
  return mailbox?.context_id ?? run.session.context.mailboxContextId;
}
