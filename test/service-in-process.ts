/*
 * Answers requests by handing them straight to the REST API's fetch function, with records that
 * live in memory and are filled anew at each start. Both ways in, the API client and makeRequest,
 * go through the same ask function and so see the same records. Whoever starts it calls close at
 * the end.
 */
import { tmpdir } from 'node:os';
import { VornApiWrapper } from '../src/api/client/index.ts';
import { restApi } from '../src/service/api/rest-api.ts';
import { builtInUser, writeFirstRecords } from '../src/service/first-records.ts';
import { Records } from '../src/service/records.ts';
import { RequestFailedError, type ServiceRequest } from '../src/shell/http/requests.ts';

/**
 * A Request needs an absolute URL; nothing connects to this host.
 */
const address = 'http://service.test';

/** The REST API of the local service without a network or a disk between: for tests that ask it thousands of times. */
export function startServiceInProcess() {
  const records = new Records(':memory:');
  writeFirstRecords(records, { sampleShop: 'http://shop.test', mail: 'http://mail.test' });
  // Whatever the token, the built-in user is asking, so “any” will do below.
  const tokens = { verify: async () => ({ userId: builtInUser.id }) };
  const app = restApi({ records, tokens: tokens as never, files: {} as never, databaseFolder: tmpdir() });
  const ask = async (url: string, init: object = {}) => app.fetch(new Request(url, init));

  async function makeRequest(request: ServiceRequest): Promise<any> {
    const { baseUrl, body, extraHeaders, headerHandler, method = body ? 'POST' : 'GET' } = request;
    const response = await ask(address + baseUrl.replace(/^\/v1/, ''), {
      method,
      headers: { authorization: 'Bearer any', 'content-type': 'application/json', ...extraHeaders },
      ...(body !== undefined && { body: JSON.stringify(body) }),
    });
    // Read before the status is checked, since a failure's message comes from the body too.
    const answer = await response.json();
    if (!response.ok) throw new RequestFailedError(answer.message, response.status);
    headerHandler?.(Object.fromEntries(response.headers));
    return answer;
  }
  const api = new VornApiWrapper({
    authType: 'id_token',
    authToken: 'any',
    apiBaseUrl: address,
    fetch: ask as never,
  });
  return { api, makeRequest, close: () => records.close() };
}
