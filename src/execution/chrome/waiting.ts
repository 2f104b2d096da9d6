const periodMs = 10;

/** Asks again and again until there is an answer or the time is over. */
export async function soon<Answer>(
  ask: () => Answer | undefined,
  patienceMs: number,
): Promise<Answer | undefined> {
  for (const until = Date.now() + patienceMs; ; ) {
    const answer = ask();
    if (answer !== undefined || Date.now() >= until) return answer;
    await new Promise(resolve => setTimeout(resolve, periodMs));
  }
}
