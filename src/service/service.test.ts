/*
 * Starts the whole service on a new temporary folder before each test, talks to it over HTTP as a
 * desktop, browser or mail sender would, then closes it and deletes the folder. `folder` and
 * `service` are shared by the tests and the helpers. A test that needs a restart closes `service`,
 * starts again on the same `folder` and assigns the result, so that helpers and clean-up act on
 * the running one. Helpers read the addresses at each call, because a restart may bring another
 * port.
 */
import { once } from 'node:events';
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import * as logIns from '../../test/log-in.ts';
import { uploadFileInChunks, VornApiWrapper } from '../api/client/index.ts';
import { type RunningService, startService } from './service.ts';

let folder: string;
let service: RunningService;

/**
 * Reads `folder` when it is called, so a second call within a test opens the data that the first
 * has left. No port is given, so the system picks a free one. Without `lifetimes` the defaults of
 * the service hold.
 */
const start = (lifetimes?: { accessSeconds: number; refreshSeconds: number }) =>
  startService({
    dataFolder: folder,
    webApplicationFolder: 'src/service/web-application',
    staticFolder: folder,
    sampleShopFolder: 'src/service/sample-shop',
    lifetimes,
  });

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'vorn-service-'));
  service = await start();
});
// The service keeps its database open inside the folder, so it has to close before the folder is
// deleted.
afterEach(async () => {
  await service.close();
  rmSync(folder, { recursive: true });
});

const authorize = (decision: string) => logIns.authorize(service.addresses, decision);
const token = (fields: Record<string, string>) => logIns.askForToken(service.addresses, fields);
const logIn = () => logIns.logIn(service.addresses);

/**
 * Binds a token to later calls, but looks up the address for each request. It parses each answer
 * as JSON, so it suits only routes that answer with JSON. `headers` come last and could replace
 * the authorization.
 */
function client(accessToken: string) {
  return async (method: string, path: string, body?: object, headers: Record<string, string> = {}) => {
    const response = await fetch(`${service.addresses.api}${path}`, {
      method,
      headers: { authorization: `Bearer ${accessToken}`, ...headers },
      body: body && JSON.stringify(body),
    });
    return { status: response.status, etag: response.headers.get('etag'), body: await response.json() };
  };
}

test('a log-in needs the verifier, serves once, and refresh tokens serve once', async () => {
  const refused = await authorize('refuse');
  expect(refused.searchParams.get('error')).toBe('access_denied');

  const back = await authorize('allow');
  expect(back.searchParams.get('state')).toBe('mine');
  const exchange = {
    grant_type: 'authorization_code',
    code: back.searchParams.get('code')!,
    redirect_uri: `${service.addresses.webApplication}/desktop-app-code`,
  };
  // The wrong verifier fails, and the attempt uses up the code: the next call has the right
  // verifier and is refused all the same.
  expect(await token({ ...exchange, code_verifier: 'another' })).toMatchObject({ error: 'invalid_grant' });
  expect(await token({ ...exchange, code_verifier: logIns.verifier })).toMatchObject({
    error: 'invalid_grant',
  });

  const first = await logIn();
  expect((await client(first.access_token)('GET', '/self')).body.email).toBe('author@example.test');
  const renewal = { grant_type: 'refresh_token', refresh_token: first.refresh_token };
  // Renewal hands out a new pair of tokens and spends the old refresh token, which is why the same
  // `renewal` fails two lines further down.
  const second = await token(renewal);
  expect(second.access_token).not.toBe(first.access_token);
  expect(await token(renewal)).toMatchObject({ error: 'invalid_grant' });

  // Who logs out ends all that the log-in has given.
  const other = await logIn();
  // This refresh token has not been used yet, so its refusal below can only come from the log-out,
  // not from the rule that a token serves once.
  const last = { grant_type: 'refresh_token', refresh_token: second.refresh_token };
  const body = new URLSearchParams({ token: second.refresh_token });
  await fetch(`${service.addresses.identity}/revoke`, { method: 'POST', body });
  expect(await token(last)).toMatchObject({ error: 'invalid_grant' });
  // The access token would still have most of its hour left. The 401 shows that revoking the
  // refresh token ends the access token of the same log-in too, while the other log-in goes on.
  expect((await client(second.access_token)('GET', '/self')).status).toBe(401);
  expect((await client(other.access_token)('GET', '/self')).status).toBe(200);
});

test('only who can read the key of the service can log in', async () => {
  // `known` is what anybody may learn: the addresses without the key. The comparison below fails
  // if the key ever gets into `configuration.json`.
  const { logInKey, ...known } = service.addresses;
  const answer = await fetch(new URL('/configuration.json', known.api));
  expect(await answer.json()).toEqual(known);
  await expect(logIns.authorize({ ...known, logInKey: 'a guess' }, 'allow')).rejects.toThrow('403');
  // Searches the files directly in the data folder, not those in its subfolders, for the text of
  // the key.
  const files = readdirSync(folder).filter(
    name => statSync(join(folder, name)).isFile() && readFileSync(join(folder, name)).includes(logInKey),
  );
  // Exactly one file may hold the key. The mask cuts the file type out of `mode` and leaves the
  // permissions: 0o600 lets only the owner read and write.
  expect(files.map(name => statSync(join(folder, name)).mode & 0o777)).toEqual([0o600]);
});

test('a key that was only half written is no key', async () => {
  const path = join(folder, 'log-in-key');
  await service.close();
  // The key is read when the service starts, so the file is emptied between closing and starting.
  // The new key must then be both in use and in the file, or the next start would have another
  // one.
  writeFileSync(path, '');
  service = await start();
  expect(service.addresses.logInKey).toHaveLength(43);
  expect(readFileSync(path, 'utf8')).toBe(service.addresses.logInKey);
});

test('tests and flows are kept by branch and version, and are there after a restart', async () => {
  const { access_token } = await logIn();
  let call = client(access_token);
  // The API is mounted with and without `/v1`. This call takes the one way, the calls below the
  // other, and both reach the same records.
  const created = await call('POST', '/v1/test/journeys', {
    organization_id: 'sample-workspace',
    name: 'Pay',
  });
  expect(created).toMatchObject({ status: 200, etag: '"1"', body: { version: 1, name: 'Pay' } });
  const path = `/test/journey/${created.body.id}`;

  // Both changes claim to be based on version 1. The first makes version 2 of it, so the second is
  // out of date and gets 412 instead of overwriting the first.
  const ifMatch = { 'if-match': '1' };
  expect((await call('PATCH', path, { name: 'Pay twice' }, ifMatch)).body.version).toBe(2);
  expect(await call('PATCH', path, { name: 'Lost' }, ifMatch)).toMatchObject({
    status: 412,
    body: { message: expect.any(String) },
  });
  // The branch is called `a/b #c`. Its blank and `#` are encoded, since a bare `#` would end the
  // query. The first change on a branch makes a record with an id of its own, and the base record
  // stays as it is.
  const onBranch = await call('PATCH', `${path}?branch=a/b%20%23c`, { name: 'On a branch' });
  expect(onBranch.body.id).not.toBe(created.body.id);

  await service.close();
  service = await start();
  // The token is from before the restart, so the calls below also show that log-ins outlast it.
  call = client(access_token);
  expect((await call('GET', path)).body.name).toBe('Pay twice');
  // `sourceControlTag` names the branch just as `branch` does. The path still has the id of the
  // base record, which finds the record of the branch.
  expect((await call('GET', `${path}?sourceControlTag=a/b%20%23c`)).body.name).toBe('On a branch');
  const listed = await call('GET', '/test/journeys?organization_id=sample-workspace&branch=a/b%20%23c');
  expect(listed.body.journeys.map((record: { name: string }) => record.name)).toContain('On a branch');
});

test('a change that is long on its way overwrites none that was saved meanwhile', async () => {
  const { access_token } = await logIn();
  const call = client(access_token);
  const fields = { organization_id: 'sample-workspace', name: 'Pay' };
  const path = `/test/journey/${(await call('POST', '/test/journeys', fields)).body.id}`;
  const ifMatch = { 'if-match': '1' };

  // With `expect: 100-continue` the server gets the headers, `if-match` among them, while the body
  // is held back.
  const slow = request(`${service.addresses.api}${path}`, {
    method: 'PATCH',
    headers: { authorization: `Bearer ${access_token}`, expect: '100-continue', ...ifMatch },
  });
  slow.flushHeaders();
  // From here on the service has the slow request in hand. The change saved next raises the
  // version to 2 before the slow body arrives, so a version check made only at the start of a
  // request would let the late change through.
  await once(slow, 'continue');
  expect((await call('PATCH', path, { name: 'Saved' }, ifMatch)).status).toBe(200);
  slow.end('{"name":"Late"}');
  const [response] = await once(slow, 'response');
  expect(response.statusCode).toBe(412);
  expect((await call('GET', path)).body.name).toBe('Saved');
});

test('tells the newest version of the application', async () => {
  const { access_token } = await logIn();
  const { body } = await client(access_token)('GET', '/razarevo/latest?platform=linux');
  expect(body).toEqual({ version: expect.stringMatching(/^\d+\.\d+\.\d+$/), url: service.addresses.updates });
});

test('refuses what a caller may not do, in words', async () => {
  const { access_token } = await logIn();
  const call = client(access_token);
  // An unknown token gets 401. The calls after it have a valid token but ask for a workspace where
  // the person may not do this, and get 403.
  expect((await client('nonsense')('GET', '/self')).status).toBe(401);
  const inShared = { organization_id: 'shared-workspace', name: 'x' };
  expect((await call('POST', '/test/journeys', inShared)).status).toBe(403);
  expect((await call('GET', '/flows?workspace_id=elsewhere')).status).toBe(403);
  expect(await call('POST', '/test/journeys', { organization_id: 'sample-workspace' })).toMatchObject({
    status: 400,
    body: { message: 'The test needs "name".' },
  });
  // A foreign page shows itself in one of two ways: by its origin, or by a host name of its own
  // that leads to this machine. Each is refused by a separate check.
  const foreignPage = { headers: { origin: 'http://evil.example' } };
  expect((await fetch(`${service.addresses.api}/self`, foreignPage)).status).toBe(403);
  expect(await statusUnderHost('evil.example')).toBe(403);
});

test('file contents travel by signed addresses only', async () => {
  const { access_token } = await logIn();
  const { body } = await client(access_token)('POST', '/workspaces/sample-workspace/artifacts/urls');
  // No authorization header is sent: the signed address alone carries the permission, and it holds
  // for one direction. The download address therefore refuses the `PUT` below.
  await fetch(body.signed_upload_url, { method: 'PUT', body: 'content' });
  expect(await (await fetch(body.signed_download_url)).text()).toBe('content');
  const overwrite = await fetch(body.signed_download_url, { method: 'PUT', body: 'other' });
  expect(overwrite.status).toBe(403);
});

test('a file that comes in chunks is one file afterwards', async () => {
  const { access_token } = await logIn();
  const authorization = { type: 'bearer', bearer: access_token } as const;
  // With at most 4 bytes in a chunk, the 10 bytes need at least three chunks, so the service has
  // to put them together.
  const target = { apiBaseUrl: service.addresses.api, authorization, maxChunkSizeBytes: 4 };
  const content = new Blob(['0123456789']);
  const file = { workspaceId: 'sample-workspace', name: 'orders.csv', content };
  const { id } = await uploadFileInChunks(file, target);

  const api = new VornApiWrapper({
    authType: 'id_token',
    authToken: access_token,
    apiBaseUrl: target.apiBaseUrl,
  });
  const { fileUploads } = await api.fileUploads.queryFileUploads('sample-workspace');
  // Other uploads may stand in the list before this one, so the test looks at the last. The size
  // is that of the whole file, not of a chunk.
  expect(fileUploads?.at(-1)).toMatchObject({ id, name: 'orders.csv', file_size: 10 });
  const { redirectUrl } = await api.fileUploads.signedFileUploadUrl(id!);
  expect(await (await fetch(redirectUrl!)).text()).toBe('0123456789');

  const elsewhere = uploadFileInChunks({ ...file, workspaceId: 'shared-workspace' }, target);
  await expect(elsewhere).rejects.toMatchObject({ statusCode: 403 });

  // A part of an upload that was given up yesterday goes; what was uploaded stays.
  const contents = () => readdirSync(join(folder, 'files'));
  const uploaded = contents().length;
  const part = `${target.apiBaseUrl}/fileUploads/given-up/chunks/0?workspace_id=sample-workspace`;
  // Sends one chunk and never finishes the upload, which leaves exactly one more file in the
  // folder.
  await fetch(part, { method: 'PUT', body: 'x', headers: { authorization: `Bearer ${access_token}` } });
  expect(contents()).toHaveLength(uploaded + 1);
  // `utimesSync` takes seconds, while `Date.now()` gives milliseconds.
  const yesterday = Date.now() / 1000 - 24 * 60 * 60;
  // The finished uploads are made just as old as the part, so the count at the end shows that age
  // alone removes nothing. The clearing itself happens during the start.
  for (const name of contents()) utimesSync(join(folder, 'files', name), yesterday, yesterday);
  await service.close();
  service = await start();
  expect(contents()).toHaveLength(uploaded);
});

test('mails reach the mailbox of their address, and run no scripts when they are read', async () => {
  const { access_token } = await logIn();
  const call = client(access_token);
  const { body: mailbox } = await call('POST', '/mailboxes', {
    workspace_id: 'sample-workspace',
    context_id: 'c',
  });
  const send = (to: string) => {
    const mail = { to, subject: 'Hello', html: '<p>One <b>two</b></p><script>1</script>' };
    return deliver(new URLSearchParams(mail).toString());
  };
  // An address without a mailbox is told to the sender with 404, and a delivered mail is answered
  // with 204.
  expect(await send('nobody@example.test')).toBe(404);
  expect(await send(mailbox.email_address)).toBe(204);
  const path = '/executionInputs?workspace_id=sample-workspace&context_id=';
  expect((await call('GET', `${path}other`)).body.execution_inputs).toEqual([]);
  const [mail] = (await call('GET', `${path}c`)).body.execution_inputs;
  // The text has neither the tags nor the content of the script: the `1` is gone.
  expect(mail.input_properties).toMatchObject({ body_text: 'One two', to_received: mailbox.email_address });
});

test('who needs no log-in can’t fill the machine with a request', async () => {
  const { port } = new URL(service.addresses.api);
  // The two ways in without a log-in: a site chosen by its host name, and the identity routes
  // under the service's own host.
  for (const [host, path] of [
    ['mail.localhost', '/'],
    ['127.0.0.1', '/identity/token'],
  ]) {
    // Announces 4,294,967,296 bytes, far above the limit of 20,971,520, and sends none of them.
    // The answer must come from the announced length alone.
    const headers = { host: `${host}:${port}`, 'content-length': 2 ** 32 };
    const sending = request({ host: '127.0.0.1', port, path, method: 'POST', headers });
    sending.flushHeaders();
    const [{ statusCode }] = await once(sending, 'response');
    // The body is never sent, so the request is cut off. The empty listener keeps an error from
    // that from ending the test run.
    sending.on('error', () => {}).destroy();
    expect(statusCode).toBe(413);
  }
});

test('an access token ends', async () => {
  await service.close();
  // A lifetime of -1 seconds means that the token has already ended when it is handed out, so the
  // test need not wait.
  service = await start({ accessSeconds: -1, refreshSeconds: 60 });
  const { access_token } = await logIn();
  expect((await client(access_token)('GET', '/self')).status).toBe(401);
});

/**
 * The port belongs in the host name, because the service compares the whole `Host` header with the
 * address of the mail site.
 */
const deliver = (form: string) =>
  statusUnderHost(`mail.localhost:${new URL(service.addresses.api).port}`, form);

/** `fetch` does not let a caller choose the host name. */
function statusUnderHost(host: string, form?: string): Promise<number | undefined> {
  const { origin } = new URL(service.addresses.api);
  const sending = { method: 'POST', headers: { host, 'content-type': 'application/x-www-form-urlencoded' } };
  // With a form this is a `POST` to the root, without one a `GET` of `/self`. It resolves as soon
  // as the status is there and doesn't read the body.
  return new Promise((resolve, reject) => {
    request(
      form ? origin : `${service.addresses.api}/self`,
      form ? sending : { headers: { host } },
      response => resolve(response.statusCode),
    )
      .on('error', reject)
      .end(form);
  });
}
