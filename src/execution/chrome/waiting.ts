const periodMs = 10;

/** Asks again and again until there is an answer or the time is over. No wait looks at the clock, which can be set. */
export async function soon<Answer>(
  ask: () => Answer | undefined | Promise<Answer | undefined>,
  patienceMs: number,
): Promise<Answer | undefined> {
  for (const until = performance.now() + patienceMs; ; ) {
    const answer = await ask();
    if (answer !== undefined || performance.now() >= until) return answer;
    await new Promise(resolve => setTimeout(resolve, periodMs));
  }
}
