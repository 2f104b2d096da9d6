import { expect, test } from 'vitest';
import { answerElementRequests } from '../../mobile/main/source/requests.ts';
import { answerTo, declaredRequests } from '../store/background-requests.ts';
import { features } from './features.ts';

const declarations = import.meta.glob('../store/**/!(*.test).ts');

test('whatever a window may ask for is answered', async () => {
  await Promise.all(Object.values(declarations).map(load => load()));
  for (const answerRequests of [...features, answerElementRequests]) answerRequests();
  expect(declaredRequests().length).toBeGreaterThan(50);
  expect(declaredRequests().filter(type => !answerTo(type))).toEqual([]);
});
