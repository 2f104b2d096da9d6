import { expect, test } from 'vitest';
import { namespace } from '../../model/page/index.ts';
import type { StepRun } from '../step-run.ts';
import { judgeAnswer } from './answer-checks.ts';

test('a check with a password fails without telling it', async () => {
  const variables = namespace({ user: namespace({ key: { value: 'hunter2', maskDisplay: true } }) });
  const answer = {
    name: 'response',
    compare: async () => ({ mismatch: 'different', actual: 'old' }),
    data: {},
  };
  const assertions = [{ source: 'json', target: 'key', assertion: 'equals', value: '{{@user.key}}' }];
  const judge = () =>
    judgeAnswer(
      { assertions } as never,
      answer as never,
      { text: String, session: { variables } } as unknown as StepRun,
    );
  await expect(judge()).rejects.toThrow(/ is "\*+", but the test expects that it equals "\*+"\.$/);
});
