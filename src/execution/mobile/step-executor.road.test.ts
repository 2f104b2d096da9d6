/*
 * Checks that a MobileStepExecutor whose browser failed to start tries again with the next step
 * instead of keeping the failure.
 */
import { expect, test } from 'vitest';
import { parseStatements } from '../../model/steps/script/index.ts';
import { Headmode, type LaunchOptions } from '../contract.ts';
import { TestContext } from '../test-context.ts';
import { MobileStepExecutor } from './step-executor.ts';

test('A browser for steps that need no device is started anew where there is none', async () => {
  const options: LaunchOptions = { width: 800, height: 600, headmode: Headmode.Headless };
  const executor = new MobileStepExecutor({} as never, new TestContext({ startUrl: '' }), options);
  const run = () => executor.execute(parseStatements('wait(1)')[0]!);
  // The executor holds this very object and hands it on at each browser start, so a change made
  // here counts for the next run.
  options.browserPath = '/nowhere/chrome';
  expect(await run()).toMatchObject({ status: 'Failed', isConditionalFailure: true });
  options.browserPath = undefined;
  expect((await run()).status).toBe('Passed');
  await executor.close();
});
