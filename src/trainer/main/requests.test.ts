import { expect, test } from 'vitest';
import { answerTo, declaredRequests } from '../store/background-requests.ts';
import { features } from './features.ts';

const declarations = import.meta.glob('../store/**/!(*.test).ts');

/** The mobile trainer answers these. */
const ofDevices = [
  'B_CLEAR_MOBILE_ELEMENT_HIGHLIGHT',
  'B_GET_MOBILE_PAGE_SOURCE',
  'B_IDENTIFY_AND_POPULATE_TARGET_INFO',
];

test('whatever a window may ask for is answered', async () => {
  await Promise.all(Object.values(declarations).map(load => load()));
  for (const answerRequests of features) answerRequests();
  expect(declaredRequests().length).toBeGreaterThan(50);
  expect(declaredRequests().filter(type => !answerTo(type))).toEqual(ofDevices);
});
