import { sleep } from '../selectors/clock.ts';

/** Makes at least one attempt, and more until one ends the wait. */
export async function repeatAttempt<Outcome>(
  attempt: () => Promise<Outcome>,
  endsWait: (outcome: Outcome) => boolean,
  pauseMs: number,
): Promise<Outcome> {
  for (;;) {
    const outcome = await attempt();
    if (endsWait(outcome)) return outcome;
    await sleep(pauseMs);
  }
}
