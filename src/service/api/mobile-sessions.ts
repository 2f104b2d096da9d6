/*
 * Runs training sessions as records whose status goes from queued through provisioning and
 * initializing to ready, and ends at terminated. The record is what callers read; the started
 * phone and the timer of its end exist only in the memory of DeviceSessions, under the id of the
 * session. A request, the timer, a failed start and a phone that stops all end a session through
 * terminate. As setStatus lets no session leave "terminated", steps that come late change nothing.
 */
import type { Hono } from 'hono';
import type {
  MobileTrainingSessionStatus,
  MobileTrainingSessionTerminationReason,
} from '../../api/models/index.ts';
import { jsonBody, refuse } from '../answers.ts';
import type { Records, StoredRecord } from '../records.ts';
import type { Phones, StartedPhone } from '../sample-phone/phones.ts';
import { sampleAppFiles, samplePhones } from '../sample-phone/sample-records.ts';
import { type ApiContext, answer, answerPage, createRecord, recordOf, workspaceOf } from './collection.ts';

const kind = 'mobileTrainingSession';

const minuteMs = 60_000;
const sessionMs = 30 * minuteMs;
/** With more time left than this, nobody needs an extension. */
const extendableMs = 20 * minuteMs;
/**
 * Counted from the creation of the session, however often it is extended.
 */
const longestSessionMs = 4 * 60 * minuteMs;

/** Training sessions on the sample phone: each starts one of its own, which ends with the session. */
class DeviceSessions {
  /**
   * A phone is in here from the moment its start has succeeded until terminate takes it out.
   */
  private readonly phones = new Map<string, StartedPhone>();
  private readonly ends = new Map<string, NodeJS.Timeout>();

  constructor(
    private readonly records: Records,
    private readonly source: Phones | undefined,
  ) {
    // Their phones have ended with the service that ran before.
    for (const session of records.list(kind)) {
      if (session.status !== 'terminated')
        this.terminate(session.id, 'session_closed', 'The service has ended.');
    }
  }

  /** Whoever waits for the phone reads the record meanwhile. */
  async run({ id, mobile_app_file_id, mobile_device_configuration_id }: StoredRecord): Promise<void> {
    // Nobody waits for this method, so a failure has to become the end of the session here, with
    // its message as the cause that callers read.
    try {
      const app = sampleAppFiles.find(file => file.id === mobile_app_file_id);
      if (!app) throw new Error('The sample phone runs its own sample app only.');
      const device = samplePhones.find(phone => phone.id === mobile_device_configuration_id);
      // A device id that no sample phone has is let through; only a known device of the other
      // platform is refused.
      if (device && device.platform !== app.platform) {
        throw new Error('The app is built for another system than that of the device.');
      }
      if (!this.source) throw new Error('This service has no sample phone.');
      this.setStatus(id, 'provisioning');
      const phone = await this.source.start(app.platform);
      // The session may have been ended or deleted while the phone was starting. terminate found
      // no phone then, so this one has to be ended here or it would go on running.
      if (!this.setStatus(id, 'initializing')) {
        await phone.end();
        return;
      }
      // The phone is kept before the status says "ready", so whoever sees that status also gets an
      // address.
      this.phones.set(id, phone);
      phone.onEnd(() => this.terminate(id, 'session_closed', 'The sample phone has stopped.'));
      this.setStatus(id, 'ready');
      // The time runs from here, so a slow start takes nothing from it.
      this.endAt(id, Date.now() + sessionMs);
    } catch (error) {
      this.terminate(id, 'startup_failed', (error as Error).message);
    }
  }

  /** Later ends change nothing. */
  terminate(id: string, reason: MobileTrainingSessionTerminationReason, cause?: string): void {
    // The timer goes first, also when the record is gone already and the method returns early
    // below.
    clearTimeout(this.ends.get(id));
    this.ends.delete(id);
    const end = { termination_reason: reason, ...(cause && { status_cause: cause }) };
    if (!this.setStatus(id, 'terminated', end)) return;
    const phone = this.phones.get(id);
    // Taken out before it ends, so addressOf gives no address of a phone that is shutting down.
    this.phones.delete(id);
    phone?.end().catch(error => console.error('The sample phone did not end', error));
  }

  /** Nothing while it has no phone. */
  addressOf = (id: string): string | undefined => this.phones.get(id)?.address;

  endAt(id: string, time: number): void {
    // A session has one timer at most. Without this, the old one would still end an extended
    // session at its first time.
    clearTimeout(this.ends.get(id));
    // With unref, a waiting timer does not keep the process alive.
    const end = setTimeout(() => this.terminate(id, 'session_expired'), time - Date.now()).unref();
    this.ends.set(id, end);
    const session = this.records.find(kind, id);
    if (session) this.records.update(kind, session, { expiration_time: time });
  }

  /** False: the session has ended, and stays so. */
  private setStatus(id: string, status: MobileTrainingSessionStatus, more: object = {}): boolean {
    // Read anew each time, since the record that a caller holds may be older than the last change.
    const session = this.records.find(kind, id);
    if (!session || session.status === 'terminated') return false;
    this.records.update(kind, session, { status, ...more });
    return true;
  }
}

export function addMobileSessions(app: Hono<ApiContext>, records: Records, phones: Phones | undefined) {
  const sessions = new DeviceSessions(records, phones);
  const sessionOf = (context: Parameters<typeof recordOf>[0], right: 'mayRead' | 'mayChange') =>
    recordOf(context, records, kind, right);

  app.get('/mobile/training/sessions', context => {
    const workspace = workspaceOf(context);
    context.get('access').mayRead(workspace);
    const wanted = context.req.query('status');
    const found = records.list(kind, workspace).filter(({ status }) => !wanted || status === wanted);
    return answerPage(context, 'mobile_training_sessions', found);
  });
  app.post('/mobile/training/sessions', async context => {
    // The status comes after the body, so a caller cannot begin with another one.
    const fields = { ...(await jsonBody(context)), status: 'queued' };
    const session = createRecord(context, records, { kind, required: ['mobile_app_file_id'] }, fields);
    void sessions.run(session);
    return context.json(session);
  });
  app.get('/mobile/training/session/:id', context => answer(context, sessionOf(context, 'mayRead')));
  app.get('/mobile/training/session/:id/backend', context => {
    // Who knows the address can use the phone.
    const { id } = sessionOf(context, 'mayChange');
    const url = sessions.addressOf(id) ?? refuse(409, 'This session has no device.');
    return context.json({ url });
  });
  app.post('/mobile/training/session/:id/terminate', async context => {
    const { termination_reason, status_cause } = await jsonBody(context);
    const { id } = sessionOf(context, 'mayChange');
    const reason = (termination_reason ?? 'session_closed') as MobileTrainingSessionTerminationReason;
    sessions.terminate(id, reason, status_cause as string | undefined);
    return answer(context, sessionOf(context, 'mayRead'));
  });
  app.post('/mobile/training/session/:id/extend', context => {
    const session = sessionOf(context, 'mayChange');
    // Before the phone is ready there is no expiration_time. The time left is then far below zero,
    // and the answer is "expired".
    const left = Number(session.expiration_time ?? 0) - Date.now();
    const longestEnd = session.created_time + longestSessionMs;
    // Ten minutes before the four hours are over, 30 more minutes would pass the limit, so the new
    // end is the limit itself.
    const end = Math.min(Date.now() + sessionMs, longestEnd);
    // The first reason that holds is given. "expired" leads because a terminated session may still
    // have time left on its record. The last one holds when the new end would not be later than
    // the present one.
    const rejection = [
      (session.status === 'terminated' || left <= 0) && 'expired',
      left > extendableMs && 'too_early',
      end <= Date.now() + left && 'max_session_length_exceeded',
    ].find(Boolean);
    if (!rejection) sessions.endAt(session.id, end);
    // After a rejection, only "too_early" is worth another try. After an extension, it is so while
    // the new end lies before the limit.
    return context.json({
      extended: !rejection,
      can_extend_again: rejection ? rejection === 'too_early' : end < longestEnd,
      ...(rejection && { rejection_reason: rejection }),
      session: sessionOf(context, 'mayRead'),
    });
  });
  app.patch('/mobile/training/session/:id', async context => {
    const session = sessionOf(context, 'mayChange');
    const { execution_runner_id, instance } = await jsonBody(context);
    // Only these two fields are taken from the body, so status and times cannot be changed here.
    // Empty values leave the stored ones.
    const changes = {
      ...(execution_runner_id ? { execution_runner_id } : {}),
      ...(instance ? { instance } : {}),
    };
    return answer(context, records.update(kind, session, changes));
  });
  app.delete('/mobile/training/session/:id', context => {
    const session = sessionOf(context, 'mayChange');
    // Has to come before the removal: without a record, setStatus answers false and terminate
    // would leave the phone running.
    sessions.terminate(session.id, 'session_closed');
    records.remove(kind, session);
    return context.json(session);
  });
}
