/*
 * Gives tests mail addresses and takes in the mails sent to them. `mailboxes` describes the
 * collection and makes up each address; `mailRoutes` finds the mailbox by that address, stores
 * what `receivedMail` makes of the mail as an `executionInput`, and later shows it under the
 * mail's id. The links that `receivedMail` writes and the names that the GET route reads have to
 * keep the same form, `id.html` and `id.txt`.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { Hono } from 'hono';
import { jsonBody, refuse } from './answers.ts';
import { type ApiContext, answer, type Collection, createRecord } from './api/collection.ts';
import type { Records, StoredRecord } from './records.ts';

const domain = 'mail.example.test';
/**
 * Counted in characters of text and HTML together: 600,000 and 500,000 are refused, exactly
 * 1,000,000 passes.
 */
const largestMailLength = 1_000_000;

/** Addresses for tests. */
export const mailboxes: Collection = {
  kind: 'mailbox',
  list: '/mailboxes',
  item: '/mailboxes/:id',
  listKey: 'mailboxes',
  // The prefix `My Shop!` gives `myshop-`, ten hex digits and the domain; one with no usable
  // character becomes `test`. `lifespan` stands before the given fields so that they can change
  // it, `email_address` after them so that they can't. Lower case is needed because incoming
  // addresses are compared that way.
  complete(fields) {
    const prefix = String(fields.address_prefix ?? '').replace(/[^\w.-]/g, '') || 'test';
    return {
      lifespan: 'variable',
      ...fields,
      context_id: fields.context_id ?? randomUUID().slice(0, 8),
      email_address: `${prefix}-${randomBytes(5).toString('hex')}@${domain}`.toLowerCase(),
    };
  },
};

export interface Mail {
  from?: string | undefined;
  subject?: string | undefined;
  text?: string | undefined;
  html?: string | undefined;
}

/** A mail as its mailbox keeps it; `site` is where mails can be read. */
export function receivedMail(
  id: string,
  mailbox: Record<string, unknown>,
  { from = '', subject = '', text, html }: Mail,
  site: string,
) {
  // A mail with HTML alone gets its text from the HTML, so `body_text` is always there. Without
  // HTML there is no link to it either.
  return {
    id,
    organization_id: mailbox.organization_id,
    context_id: mailbox.context_id,
    input_type: 'email',
    received_time: Date.now(),
    input_properties: {
      from,
      subject,
      body_text: text ?? textOf(html ?? ''),
      to_received: mailbox.email_address,
    },
    input_artifacts: {
      ...(html && { body_html_uri: `${site}/${id}.html` }),
      body_text_uri: `${site}/${id}.txt`,
    },
    body_html: html,
  };
}

export function addPermanentMailboxes(app: Hono<ApiContext>, records: Records) {
  app.post('/mailboxes/permanent', async context => {
    // `lifespan` comes last, so the request's body can't change it.
    const fields = { ...(await jsonBody(context)), lifespan: 'permanent' };
    return answer(context, createRecord(context, records, mailboxes, fields));
  });
}

/**
 * What the world outside sees of the mailboxes: anybody can send a mail to an address, and whoever has a mail's own
 * address can read it.
 */
export function mailRoutes(records: Records, address: string): Hono {
  const app = new Hono();
  app.post('/', async context => {
    const { to, ...mail } = (await context.req.parseBody()) as Mail & { to?: string };
    const mailbox = records
      .list('mailbox')
      .find(({ email_address }) => email_address === to?.trim().toLowerCase());
    if (!mailbox) refuse(404, 'There is no such mailbox.');
    const length = (mail.text?.length ?? 0) + (mail.html?.length ?? 0);
    if (length > largestMailLength) refuse(413, 'The mail is too long.');
    records.create('executionInput', receivedMail(randomUUID(), mailbox, mail, address));
    return context.body(null, 204);
  });
  app.get('/:name', context => {
    // The ids are UUIDs and have no dot, so the first part is the whole id. Any ending but `html`,
    // or none, gives the text.
    const [id = '', type] = context.req.param('name').split('.');
    const mail = records.find('executionInput', id) ?? refuse(404, 'There is no such mail.');
    // A mail is somebody else's text: it may look as it likes, but runs nothing.
    context.header('content-security-policy', "script-src 'none'; form-action 'none'");
    return type === 'html' ? context.html(String(mail.body_html ?? '')) : context.text(bodyText(mail));
  });
  return app;
}

const bodyText = ({ input_properties }: StoredRecord) =>
  (input_properties as { body_text: string }).body_text;

/**
 * Styles and scripts go first, with their content, or their code would be left as text. Tags
 * become spaces to keep words apart: `<p>Hi</p><p>Ann</p>` gives `Hi Ann`.
 */
const textOf = (html: string) =>
  html
    .replace(/<(style|script)[\s\S]*?<\/\1>/gi, '')
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
