/*
 * Calls the client's parameter creators with "ID" for each argument and asks the router which
 * route would take the resulting path, without sending a request.
 */
import { expect, test } from 'vitest';
import * as client from '../../api/client/index.ts';
import { Records } from '../records.ts';
import { restApi } from './rest-api.ts';

type Builders = Record<string, (...args: unknown[]) => client.FetchParams>;

const builders = Object.entries(client)
  .filter(([name]) => name.endsWith('FetchParamCreator'))
  .flatMap(([, create]) => Object.entries((create as () => Builders)()));

test('no operation of the client is answered by the route of another one', () => {
  const records = new Records(':memory:');
  const app = restApi({ records, tokens: {} as never, files: {} as never, databaseFolder: '' });
  const wrong = builders.flatMap(([operation, build]) => {
    const { url, options } = build(...Array(12).fill('ID'));
    const [path = ''] = url.split('?');
    const segments = path.split('/');
    const [matches] = app.router.match(options.method!, path) as unknown as [[[unknown, { path: string }]][]];
    const route = matches.map(([[, { path: pattern }]]) => pattern).find(pattern => pattern !== '/*') ?? '';
    // If "/flows/:id" takes the path "/flows/usage", the part ":id" stands against "usage" and not
    // "ID", so the operation is reported.
    const takesWordForId = route.split('/').some((part, at) => part.startsWith(':') && segments[at] !== 'ID');
    return takesWordForId ? [`${operation}: ${path} by ${route}`] : [];
  });
  expect(wrong).toEqual([]);
  records.close();
});
