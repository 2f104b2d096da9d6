/*
 * Loads the modules below the store folder, so that they declare their requests, then registers
 * the answers and checks that no declared request lacks one.
 */
import { expect, test } from 'vitest';
import { openFakeShell } from '../../../test/fake-shell.ts';
import { createTestBrowserSessions } from '../../browser/test-browser-sessions.ts';
import { answerNewDevice } from '../../mobile/main/session/start-session.ts';
import { answerElementRequests } from '../../mobile/main/source/requests.ts';
import { answerTo, declaredRequests } from '../store/background-requests.ts';
import { features } from './features.ts';

/** A guided tour answers these itself. */
const ofTours = ['B_RETURN_TO_WALKTHROUGH'];
/**
 * These are loaders, not modules: a request counts as declared once the test has called and
 * awaited its loader.
 */
const declarations = import.meta.glob('../store/**/!(*.test).ts');

test('whatever a window may ask for is answered', async () => {
  openFakeShell();
  await Promise.all(Object.values(declarations).map(load => load()));
  for (const answerRequests of [
    ...features,
    answerElementRequests,
    answerNewDevice,
    createTestBrowserSessions,
  ])
    answerRequests();
  // If the pattern matched too few modules, unanswered requests could go unnoticed.
  expect(declaredRequests().length).toBeGreaterThan(50);
  // The comparison is exact, so it also fails once a tour's request gets an answer here.
  expect(declaredRequests().filter(type => !answerTo(type))).toEqual(ofTours);
});
